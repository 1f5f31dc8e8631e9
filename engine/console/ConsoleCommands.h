#pragma once

namespace cc {

class Console;

/// What every console can do.
void addConsoleCommands(Console& console);

}
