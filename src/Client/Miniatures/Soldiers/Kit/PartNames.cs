
namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of SoldierParts: the names by which looks.json refers to the parts.</summary>
public static partial class SoldierParts
{
    /// <summary>Whether there is a part with this name. Hair can have an addition after "@", which names the headgear above it.</summary>
    public static bool Has(string name) => builders.ContainsKey(name.Split('@')[0]);

    /// <summary>Adds a part, so that looks of soldiers can contain it under this name.</summary>
    public static void Add(string name, Action<Part> make) => builders[name] = make;

    /// <summary>Methods that build the parts, by the names that are used in looks.json.</summary>
    static readonly Dictionary<string, Action<Part>> builders = new()
    {
        ["person"] = p => BuildPerson(p, false),
        ["elf"] = p => BuildPerson(p, true),
        ["skeleton"] = BuildSkeleton,

        ["hair-short"] = BuildHairShort,
        ["hair-swept"] = BuildHairSwept,
        ["hair-long"] = BuildHairLong,
        ["hair-tail"] = BuildHairTail,
        ["hair-flow"] = BuildHairFlow,
        ["hair-braids"] = BuildHairBraids,
        ["hair-bun"] = BuildHairBun,
        ["hair-mohawk"] = BuildHairMohawk,
        ["beard-full"] = BuildBeardFull,
        ["beard-short"] = BuildBeardShort,
        ["moustache"] = BuildMoustache,

        ["headband"] = BuildHeadband,
        ["leather-cap"] = BuildLeatherCap,
        ["nasal-helm"] = BuildNasalHelm,
        ["kettle-hat"] = BuildKettleHat,
        ["barbute"] = BuildBarbute,
        ["great-helm"] = BuildGreatHelm,
        ["horns"] = BuildHorns,
        ["horns-long"] = BuildHornsLong,
        ["helm-wings"] = BuildHelmWings,
        ["crest"] = BuildCrest,
        ["plume"] = BuildPlume,
        ["crown"] = BuildCrown,
        ["circlet"] = BuildCirclet,
        ["halo"] = BuildHalo,
        ["hood"] = BuildHood,
        ["wizard-hat"] = BuildWizardHat,
        ["stetson"] = BuildStetson,
        ["kabuto"] = BuildKabuto,
        ["visor"] = BuildVisor,
        ["eyepatch"] = BuildEyepatch,

        ["shirt"] = BuildShirt,
        ["tunic"] = BuildTunic,
        ["sleeves"] = BuildSleeves,
        ["puff-sleeves"] = BuildPuffSleeves,
        ["vest"] = BuildVest,
        ["gambeson"] = BuildGambeson,
        ["mail"] = BuildMail,
        ["breastplate"] = BuildBreastplate,
        ["dark-plate"] = BuildDarkPlate,
        ["lamellar"] = BuildLamellar,
        ["robe"] = BuildRobe,
        ["poncho"] = BuildPoncho,
        ["jersey"] = BuildJersey,
        ["space-suit"] = BuildSpaceSuit,
        ["badge"] = BuildBadge,
        ["emblem-sun"] = BuildEmblemSun,
        ["emblem-star"] = BuildEmblemStar,
        ["belt"] = BuildBelt,
        ["grand-belt"] = BuildGrandBelt,
        ["tabard"] = BuildTabard,
        ["tassets"] = BuildTassets,

        ["bracers"] = BuildBracers,
        ["gauntlets"] = BuildGauntlets,
        ["gloves"] = BuildGloves,
        ["shoulder-pad"] = BuildShoulderPad,
        ["pauldrons"] = BuildPauldrons,
        ["grand-pauldrons"] = BuildGrandPauldrons,
        ["shoulder-spikes"] = BuildShoulderSpikes,
        ["shoulder-wings"] = BuildShoulderWings,
        ["fur-collar"] = BuildFurCollar,
        ["scarf"] = BuildScarf,

        ["trousers"] = BuildTrousers,
        ["breeches"] = BuildBreeches,
        ["shorts"] = BuildShorts,
        ["shoes"] = BuildShoes,
        ["boots"] = BuildBoots,
        ["fur-boots"] = BuildFurBoots,
        ["greaves"] = BuildGreaves,
        ["cape-short"] = BuildCapeShort,
        ["cape-long"] = BuildCapeLong,
        ["cape-grand"] = BuildCapeGrand,

        ["sword-short"] = BuildSwordShort,
        ["sword-knight"] = BuildSwordKnight,
        ["sword-royal"] = BuildSwordRoyal,
        ["sword-light"] = BuildSwordLight,
        ["katana"] = BuildKatana,
        ["axe"] = BuildAxe,
        ["staff"] = BuildStaff,
        ["energy-blade"] = BuildEnergyBlade,
        ["shield-round"] = BuildRoundShield,
        ["shield-heater"] = BuildHeaterShield,
        ["shield-grand"] = BuildGrandShield,
        ["shield-light"] = BuildLightShield,
        ["ball"] = BuildFootBall,
        ["bow"] = BuildBow,
        ["flag"] = BuildFlag,
        ["standard"] = BuildStandard,
        ["guitar"] = BuildGuitar,
    };
}
