#pragma once

namespace cc {

class Console;

/// Adds the commands that each console has.
void addConsoleCommands(Console& console);

}
