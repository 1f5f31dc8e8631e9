#pragma once

namespace app {

/// Registers `_ZuvIzuzo`, the table through which scripts buy.
void init_ZuvIzuzo();

}
