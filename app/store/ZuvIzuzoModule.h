#pragma once

namespace app {

/// Registers `_ZuvIzuzo`, the table with which scripts buy.
void init_ZuvIzuzo();

}
