using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Vexillora.Engine;

/// <summary>An XML file that describes the elements of a screen. It can also have templates, from which layouts and code create further elements.</summary>
public sealed class Layout
{
    readonly Layouts layouts;
    readonly XElement root;
    readonly Dictionary<string, (XElement Body, Layout Layout)> templates = [];

    internal Layout(Layouts layouts, string name, XElement root)
    {
        this.layouts = layouts;
        this.root = root;
        Name = name;
        Controller = (string?)root.Attribute("controller") ?? name;
        root.Attribute("controller")?.Remove();
        foreach (var e in root.Elements())
        {
            if (e.Name == "include")
            {
                var file = (string?)e.Attribute("file") ?? throw ErrorAt(e, "include needs a file");
                var included = layouts.Get(file, () => ErrorAt(e, $"there is no layout '{file}'"));
                foreach (var (key, value) in included.templates) templates.TryAdd(key, value);
            }
            if (e.Name == "template")
            {
                var template = (string?)e.Attribute("name") ?? throw ErrorAt(e, "a template without a name");
                templates[template] = (e, this);
            }
        }
    }

    public string Name { get; }

    /// <summary>Name of the class with the screen's code, its controller. By default the layout's own name.</summary>
    internal string Controller { get; }

    internal LayoutException ErrorAt(XObject location, string message) => new(Name + ".xml", ((IXmlLineInfo)location).LineNumber, message);

    /// <summary>Creates all elements of the file and returns the outermost one.</summary>
    public Element Build()
    {
        var element = Make(root, [], this).Single();
        if (element.Name == "") element.Name = Name;
        return element;
    }

    public bool HasTemplate(string template) => templates.ContainsKey(template);

    /// <summary>Creates an element from a template, with the given values for its placeholders.</summary>
    public Element Make(string template, Dictionary<string, string>? values = null)
    {
        if (!templates.TryGetValue(template, out var found)) throw new KeyNotFoundException($"{Name}.xml has no template '{template}'");
        var elements = found.Layout.UseTemplate(found, values ?? [], null, []);
        return elements.FirstOrDefault() ?? throw new InvalidOperationException($"template '{template}' of {Name}.xml is empty");
    }

    IReadOnlyList<Element> Make(XElement e, Dictionary<string, string> values, Layout source)
    {
        if (layouts.Depth == Layouts.MaxDepth) throw source.ErrorAt(e, "elements are nested too deeply; does a template contain itself?");
        layouts.Depth++;
        try
        {
            return [.. MakeElements(e, values, source)];
        }
        finally
        {
            layouts.Depth--;
        }
    }

    IEnumerable<Element> MakeElements(XElement e, Dictionary<string, string> values, Layout source)
    {
        var attributes = e.Attributes()
            .Select(a => (Name: a.Name.LocalName, Value: FillPlaceholders(a.Value, values), Attribute: a))
            .OrderByDescending(a => a.Name == "toggle") // "change" and "shows" need the toggle
            .ToList();
        if (attributes.Find(a => a.Name == "if") is { Attribute: not null } condition)
        {
            if (condition.Value is "" or "false") yield break;
            attributes.Remove(condition);
        }
        switch (e.Name.LocalName)
        {
            case "include" or "template": yield break;
            case "use" when attributes.Find(a => a.Name == "layout") is { Attribute: not null } other:
                yield return MakePart(e, other.Value, attributes, source);
                yield break;
            case "use":
                var name = attributes.Find(a => a.Name == "template").Value ?? throw source.ErrorAt(e, "use needs a template");
                if (!templates.TryGetValue(name, out var template)) throw source.ErrorAt(e, $"there is no template '{name}'");
                var arguments = attributes.ToDictionary(a => a.Name, a => a.Value);
                foreach (var used in template.Layout.UseTemplate(template, arguments, e, values, this)) yield return used;
                yield break;
            default:
                yield return MakeElement(e, attributes, values, source);
                yield break;
        }
    }

    Element MakeElement(XElement e, List<(string Name, string Value, XAttribute Attribute)> attributes, Dictionary<string, string> values, Layout source)
    {
        if (!Layouts.ElementFactories.TryGetValue(e.Name.LocalName, out var make)) throw source.ErrorAt(e, $"unknown element '{e.Name.LocalName}'");
        var element = make();
        element.Source = this;
        element.SourceLine = ((IXmlLineInfo)e).LineNumber;
        foreach (var (attribute, value, location) in attributes)
        {
            try
            {
                if (!SetAttribute(element, attribute, value)) throw source.ErrorAt(location, $"'{e.Name.LocalName}' has no attribute '{attribute}'");
            }
            catch (Exception fault) when (fault is FormatException or KeyNotFoundException)
            {
                throw source.ErrorAt(location, fault.Message);
            }
        }
        foreach (var child in e.Elements())
            foreach (var newChild in Make(child, values, source)) element.Add(newChild);
        try
        {
            if (layouts.Painter is { } painter) element.Check(painter);
        }
        catch (Exception fault) when (fault is FormatException or KeyNotFoundException)
        {
            throw source.ErrorAt(e, fault.Message);
        }
        return element;
    }

    /// <summary>Creates the elements of another layout that a "use" tag names, together with that layout's controller.</summary>
    /// <param name="e">The "use" tag.</param>
    /// <param name="layout">Name of the other layout.</param>
    /// <param name="source">Layout that contains the "use" tag, for error messages.</param>
    Element MakePart(XElement e, string layout, List<(string Name, string Value, XAttribute Attribute)> attributes, Layout source)
    {
        if (layouts.MakeScene(layout) is not [Element part]) throw source.ErrorAt(e, $"there is no layout '{layout}'");
        foreach (var (attribute, value, location) in attributes.Where(a => a.Name != "layout"))
        {
            try
            {
                if (!part.SetAttribute(attribute, value)) throw source.ErrorAt(location, $"an included layout has no attribute '{attribute}'");
            }
            catch (FormatException fault)
            {
                throw source.ErrorAt(location, fault.Message);
            }
        }
        return part;
    }

    bool SetAttribute(Element element, string attribute, string value)
    {
        switch (attribute)
        {
            case "click":
                if (value != "") element.GetOrAdd<Button>().Handler = value;
                return true;
            case "key":
                if (value != "") element.GetOrAdd<Button>().Shortcuts = [.. value.Split(' ').Select(Keyboard.Parse)];
                return true;
            case "is":
                foreach (var word in value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                {
                    var type = layouts.FindComponent(word) ?? throw new KeyNotFoundException($"there is no component '{word}'");
                    element.Attach((Component)Activator.CreateInstance(type)!);
                }
                return true;
            case "toggle":
                if (value != "") element.GetOrAdd<Toggle>().Selected = value == "on";
                return true;
            case "change" when element.Get<Toggle>() is { } toggle:
                toggle.Handler = value;
                return true;
            case "shows":
                (element.Get<Toggle>() ?? throw new FormatException("'shows' needs a toggle")).Shows = value;
                return true;
            case "choice":
                element.GetOrAdd<ToggleGroup>().AllowsNone = value switch
                {
                    "one" => false,
                    "optional" => true,
                    _ => throw new FormatException($"'choice' must be one or optional, not '{value}'"),
                };
                return true;
            case "slot":
                element.IsSlot = value == "true";
                return true;
            default: return element.SetAttribute(attribute, value);
        }
    }

    /// <summary>
    /// Creates the elements of a template. The children of the "use" tag in the layout are placed in the template's element with slot="true".
    /// </summary>
    IEnumerable<Element> UseTemplate(
        (XElement Body, Layout Layout) template, Dictionary<string, string> values,
        XElement? caller, Dictionary<string, string> callerValues, Layout? callerLayout = null)
    {
        // Attributes of the "use" tag, such as the size, are set on the template's outermost element. The attribute "keeps" lists exceptions,
        // which the template passes to its inner elements.
        var keptAttributes = ((string?)template.Body.Attribute("keeps"))?.Split(' ') ?? [];
        foreach (var part in template.Body.Elements())
        {
            foreach (var element in Make(part, values, this))
            {
                if (caller is not null && callerLayout is not null)
                {
                    callerLayout.SetOuterAttributes(element, caller, values, keptAttributes);
                    callerLayout.FillSlot(element, caller, callerValues);
                }
                yield return element;
            }
        }
    }

    /// <summary>Sets the attributes of the "use" tag, such as position and size, on the element made from the template.</summary>
    /// <param name="keptAttributes">Attributes that aren't set on the element, because the template passes them to its inner elements.</param>
    void SetOuterAttributes(Element element, XElement caller, Dictionary<string, string> values, string[] keptAttributes)
    {
        foreach (var key in (ReadOnlySpan<string>)["name", "at", "x", "y", "w", "h", "state", "hide", "arg"])
        {
            if (keptAttributes.Contains(key) || !values.TryGetValue(key, out var value) || value == "") continue;
            try
            {
                element.SetAttribute(key, value);
            }
            catch (FormatException fault)
            {
                throw ErrorAt(caller, fault.Message);
            }
        }
    }

    /// <summary>Adds the children of the "use" tag to the element of the template that has slot="true".</summary>
    void FillSlot(Element element, XElement caller, Dictionary<string, string> callerValues)
    {
        var slot = element.Descendants(true).OfType<Element>().FirstOrDefault(n => n.IsSlot);
        if (slot is null) return;
        slot.IsSlot = false;
        foreach (var child in caller.Elements())
            foreach (var newChild in Make(child, callerValues, this)) slot.Add(newChild);
    }

    /// <summary>Replaces each placeholder, {name} or {name|fallback}, by its value. Without a value, the fallback or nothing is inserted.</summary>
    static string FillPlaceholders(string s, Dictionary<string, string> values)
    {
        for (var open = s.IndexOf('{'); open >= 0; open = s.IndexOf('{'))
        {
            var close = s.IndexOf('}', open);
            if (close < 0) return s;
            var parts = s[(open + 1)..close].Split('|');
            var fallback = parts.Length > 1 ? parts[1] : "";
            var isGiven = values.TryGetValue(parts[0], out var value) && value != "";
            s = s[..open] + (isGiven ? value : fallback) + s[(close + 1)..];
        }
        return s;
    }
}

/// <summary>All layout files of the game by name, and the classes of their controllers.</summary>
public sealed class Layouts
{
    readonly Dictionary<string, string> files = [];
    readonly Dictionary<string, Layout> loaded = [];
    readonly Dictionary<string, Type> components = [];

    /// <summary>
    /// The game's own layouts, whose templates downloaded layouts can use. Null if this instance itself holds the game's own layouts.
    /// </summary>
    readonly Layouts? game;

    /// <summary>For each tag of layout files, the function that creates its element.</summary>
    public static Dictionary<string, Func<Element>> ElementFactories { get; } = new()
    {
        ["screen"] = () => new Element(),
        ["box"] = () => new Element(),
        ["row"] = () => new Element { Flow = Flow.Row },
        ["col"] = () => new Element { Flow = Flow.Column },
        ["grid"] = () => new Element { Flow = Flow.Grid },
        ["text"] = () => new Text(),
        ["icon"] = () => new Icon(),
        ["picture"] = () => new Picture(),
        ["art"] = () => new Art(),
        ["view"] = () => new CameraImage(),
        ["particles"] = () => new Particles(),
        ["bar"] = () => new Bar(),
        ["switch"] = () => new Switch(),
        ["field"] = () => new TextField(),
        ["dropdown"] = () => new Dropdown(),
        ["slider"] = () => new Slider(),
        ["gauge"] = () => new Gauge(),
        ["countdown"] = () => new Countdown(),
        ["scroll"] = () => new ScrollArea(),
        ["strip"] = () => new ScrollArea { Flow = Flow.Row },
        ["list"] = () => new VirtualList(),
    };

    /// <summary>Finds all layout files in a folder and all components in the game's code.</summary>
    /// <param name="painter">Checks that the styles in layouts exist. Null skips the check.</param>
    public Layouts(string folder, Painter? painter, params Assembly[] code)
    {
        Painter = painter;
        if (Directory.Exists(folder))
            foreach (var file in Directory.GetFiles(folder, "*.xml", SearchOption.AllDirectories))
            {
                var isNew = files.TryAdd(Path.GetFileNameWithoutExtension(file), file);
                if (!isNew) throw new LayoutException(Path.GetFileName(file), 1, "there are two layouts of this name");
            }
        foreach (var type in code.SelectMany(assembly => assembly.GetTypes()))
            if (typeof(Component).IsAssignableFrom(type) && !type.IsAbstract) components.TryAdd(type.Name, type);
    }

    /// <summary>Creates an instance for downloaded layouts, which can use the game's templates but none of its components.</summary>
    Layouts(Layouts game)
    {
        this.game = game;
        files = game.files;
        Painter = game.Painter;
    }

    internal Painter? Painter { get; }

    /// <summary>Maximum nesting depth of elements, to detect a template that contains itself.</summary>
    internal const int MaxDepth = 100;

    /// <summary>Nesting depth of the element that is being created.</summary>
    internal int Depth { get; set; }

    public Type? FindComponent(string name) => components.GetValueOrDefault(name);

    public Layout Get(string name) => Get(name, () => new FileNotFoundException($"there is no layout '{name}'"));

    internal Layout Get(string name, Func<Exception> createError)
    {
        if (game is not null) return game.Get(name, createError);
        name = name.EndsWith(".xml") ? name[..^4] : name;
        if (loaded.TryGetValue(name, out var layout)) return layout;
        if (!files.TryGetValue(name, out var file)) throw createError();
        try
        {
            return loaded[name] = new Layout(this, name, XDocument.Load(file, LoadOptions.SetLineInfo).Root!);
        }
        catch (XmlException e)
        {
            throw new LayoutException(name + ".xml", e.LineNumber, e.Message);
        }
    }

    /// <summary>
    /// Creates a screen: the elements of its layout, with its controller (the class with its code) attached. Either may be missing; returns null if
    /// both are.
    /// </summary>
    public IReadOnlyList<Node>? MakeScene(string name)
    {
        var layout = files.ContainsKey(name) ? Get(name) : null;
        var controller = FindComponent(layout?.Controller ?? name);
        if (layout is null && controller is null) return null;
        var root = layout?.Build() ?? new Element(name);
        root.Name = name;
        if (controller is not null) AttachController(root, controller);
        return [root];
    }

    /// <summary>Creates the elements and the controller of a layout, to be added to any screen.</summary>
    public Element Make(string name)
    {
        var roots = MakeScene(name) ?? throw new FileNotFoundException($"there is no layout '{name}'");
        return (Element)roots[0];
    }

    /// <summary>Creates a downloaded layout. Throws an exception if it names a component or a method, because it must not run any code.</summary>
    public Element MakeDownloaded(string name, XElement layout)
    {
        var element = new Layout(new Layouts(this), name, layout).Build();
        var handler = element.Descendants(true).SelectMany(HandlersOf).FirstOrDefault();
        if (handler is not null) throw new LayoutException(name, 1, $"it calls '{handler}', but downloaded layouts can't call methods");
        return element;
    }

    /// <summary>Returns the names of the event handlers that the layout sets for a node, such as "Login" for click="Login".</summary>
    static IEnumerable<string> HandlersOf(Node node) =>
        node.Components.Concat<object>([node]).OfType<ICallsHandlers>().SelectMany(control => control.Handlers);

    static void AttachController(Element root, Type type)
    {
        var component = (Component)Activator.CreateInstance(type)!;
        Binding.Fill(component, root);
        root.Attach(component);
        foreach (var node in root.Descendants(true))
        {
            foreach (var handler in HandlersOf(node))
            {
                if (Handlers.Exists(node, handler)) continue;
                var element = node as Element;
                var file = (element?.Source?.Name ?? root.Name) + ".xml";
                throw new LayoutException(file, element?.SourceLine ?? 0, $"'{node.Name}' calls '{handler}', which {type.Name} doesn't have");
            }
        }
    }
}
