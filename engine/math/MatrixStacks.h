#pragma once

#include "engine/math/Geometry.h"

#include <array>
#include <vector>

namespace cc {

enum MATRIX_STACK_TYPE : int { MATRIX_STACK_MODELVIEW, MATRIX_STACK_PROJECTION, MATRIX_STACK_TEXTURE };

/// The matrix stacks for drawing, with conversions between positions in the scene and on the screen. Each stack has at
/// least one matrix. Calls with an invalid type are ignored.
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
    void popAll()   // keeps the first matrix of each stack
    {
        for (auto& stack : _stacks) stack.resize(1);
    }
    /// The reference is valid until the stack changes. An invalid type means the model-view stack.
    const Mat4& top(MATRIX_STACK_TYPE type) const
    {
        return _stacks[std::size_t(type) < _stacks.size() ? type : MATRIX_STACK_MODELVIEW].back();
    }

    // These set the projection for a window of this size.
    void setPerspective(const Size& window);
    void setOrthographic(const Size& window);
    static float eyeDistance(const Size& window) { return window.height / 1.1566f; }

    Vec2 toScene(const Vec2& screenPoint, const Size& window) const;   // y grows downwards on the screen
    Vec2 toScreen(const Vec2& scenePoint, const Size& window) const;

private:
    void lookThrough(const Mat4& projection);
    std::vector<Mat4>* find(MATRIX_STACK_TYPE type)
    {
        return std::size_t(type) < _stacks.size() ? &_stacks[type] : nullptr;
    }
    Mat4 toClipSpace() const { return top(MATRIX_STACK_PROJECTION) * top(MATRIX_STACK_MODELVIEW); }

    std::array<std::vector<Mat4>, 3> _stacks;
    Mat4 _plainView;   // the projection in which a point of the scene is a point of the screen
};

}
