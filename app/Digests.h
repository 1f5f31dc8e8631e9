// Hash functions. Each returns hexadecimal digits in lower case.
#pragma once

#include <string>
#include <string_view>

namespace app {

std::string md5(std::string_view bytes);
std::string sha256(std::string_view bytes);

}
