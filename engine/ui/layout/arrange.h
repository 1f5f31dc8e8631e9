#pragma once

#include "engine/ui/Widget.h"

#include <span>

/// Functions that position the widgets of a layout. Each moves only the widgets that have its type of layout parameter.
namespace cc::ui {

using Arrange = void (*)(const Size& layoutSize, std::span<Node* const> children);

void arrangeVertically(const Size& layoutSize, std::span<Node* const> children);     // from the top
void arrangeHorizontally(const Size& layoutSize, std::span<Node* const> children);   // from the left
void arrangeRelatively(const Size& layoutSize, std::span<Node* const> children);

}
