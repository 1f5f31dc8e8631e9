#pragma once

#include "engine/math/Geometry.h"

#include <array>
#include <vector>

namespace cc {

enum MATRIX_STACK_TYPE : int { MATRIX_STACK_MODELVIEW, MATRIX_STACK_PROJECTION, MATRIX_STACK_TEXTURE };

/// The matrices that are being drawn with, and what they make of a point on the screen. There is always one on each
/// stack; a type that does not exist changes nothing.
class MatrixStacks {
public:
    MatrixStacks() { reset(); }
    void reset();

    void push(MATRIX_STACK_TYPE type)
    {
        if (auto* stack = find(type)) stack->push_back(stack->back());
    }
    void pop(MATRIX_STACK_TYPE type)
    {
        if (auto* stack = find(type); stack && stack->size() > 1) stack->pop_back();
    }
    void load(MATRIX_STACK_TYPE type, const Mat4& matrix)
    {
        if (auto* stack = find(type)) stack->back() = matrix;
    }
    void multiply(MATRIX_STACK_TYPE type, const Mat4& matrix)
    {
        if (auto* stack = find(type)) stack->back().multiply(matrix);
    }
    void popAll()   // but the first of each stack
    {
        for (auto& stack : _stacks) stack.resize(1);
    }
    const Mat4& top(MATRIX_STACK_TYPE type) const   // valid until the stack changes; the model-view one for no type
    {
        return _stacks[std::size_t(type) < _stacks.size() ? type : MATRIX_STACK_MODELVIEW].back();
    }

    // How a window of this size sees the scene.
    void setPerspective(const Size& window);
    void setOrthographic(const Size& window);
    static float eyeDistance(const Size& window) { return window.height / 1.1566f; }

    Vec2 toScene(const Vec2& screenPoint, const Size& window) const;   // on the screen, y grows downwards
    Vec2 toScreen(const Vec2& scenePoint, const Size& window) const;

private:
    void lookThrough(const Mat4& projection);
    std::vector<Mat4>* find(MATRIX_STACK_TYPE type)
    {
        return std::size_t(type) < _stacks.size() ? &_stacks[type] : nullptr;
    }
    Mat4 toClipSpace() const { return top(MATRIX_STACK_PROJECTION) * top(MATRIX_STACK_MODELVIEW); }

    std::array<std::vector<Mat4>, 3> _stacks;
    Mat4 _plainView;   // in which a point of the scene is one of the screen
};

}
