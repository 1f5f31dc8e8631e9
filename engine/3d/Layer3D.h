#pragma once

#include "engine/scene/node/Node.h"

#include <optional>

namespace cc {

/// Shows a 3D scene among 2D nodes, in their drawing order. Scripts add 3D nodes to the layer's group. These are seen
/// from the front and without perspective, with one unit for each point. They follow the layer's position and scale in
/// the window, but not its rotation. Transitions move the finished image as a whole.
class Layer3D : public Node {
public:
    static Layer3D* create() { return createWithInit<Layer3D>(); }
    ~Layer3D() override { removeNodes(); }
    bool init() override;

    int get_camera() const { return _group.handle; }   // handle of the group for the game's 3D nodes; 0 before `init`
    void resize();                                     // to the size of the window
    void onExit() override;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    /// A 3D node that the layer has created. Scripts may remove it, and another node may then get its handle, so the
    /// serial number is compared, too.
    struct OwnNode {
        static OwnNode of(int handle);
        bool exists() const;

        int handle = 0;
        std::uint64_t serial = 0;
    };

    void onDraw(const Mat4& groupTransform, const Mat4& pictureTransform);
    void moveGroup(const Mat4& transform) const;
    Mat4 inWindow(const Mat4& transform) const;
    void removeNodes();

    OwnNode _camera, _group;
    Size _size;
    std::optional<Mat4> _groupTransform;   // empty if it has to be set again
    bool _isInTransition = false;
};

}
