namespace Vexillora.Desktop; static class Program { static void Main() { } }
