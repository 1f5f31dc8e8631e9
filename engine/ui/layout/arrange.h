#pragma once

#include "engine/ui/Widget.h"

#include <span>

/// How layouts place their widgets. Each reads the parameters of its own kind, and leaves alone what has none.
namespace cc::ui {

using Arrange = void (*)(const Size& layoutSize, std::span<Node* const> children);

void arrangeVertically(const Size& layoutSize, std::span<Node* const> children);     // from the top
void arrangeHorizontally(const Size& layoutSize, std::span<Node* const> children);   // from the left
void arrangeRelatively(const Size& layoutSize, std::span<Node* const> children);

}
