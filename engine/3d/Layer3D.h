#pragma once

#include "engine/2d/node/Node.h"

#include <optional>

namespace cc {

/// Shows a 3D scene at its place in the order of the 2D one. What scripts hang below its group is seen from the front
/// and without perspective, a unit to a point, and follows the layer's position and scale in the window; not its rotation.
/// Transitions move the picture as a whole.
class Layer3D : public Node {
public:
    static Layer3D* create() { return createWithInit<Layer3D>(); }
    ~Layer3D() override { removeNodes(); }
    bool init() override;

    int get_camera() const { return _group.handle; }   // of the group below the camera; 0 before `init`
    void resize();                                     // to the window
    void onExit() override;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    /// A 3D node of its own. Scripts may remove it, and another one may get its handle.
    struct OwnNode {
        static OwnNode of(int handle);
        bool exists() const;

        int handle = 0;
        std::uint64_t serial = 0;
    };

    void onDraw(const Mat4& place, const Mat4& pictureTransform);
    void placeGroup(const Mat4& transform) const;
    Mat4 inWindow(const Mat4& transform) const;
    void removeNodes();

    OwnNode _camera, _group;
    Size _size;
    std::optional<Mat4> _place;   // of the group; none when it is to be placed anew
    bool _isInTransition = false;
};

}
