#pragma once

#include "engine/armature/display/DecorativeDisplay.h"
#include "engine/base/WeakPtr.h"

namespace ccs {

class Bone;

/// The displays of a bone: skins, armatures, particle systems or any other nodes. It shows one of them, and moves it
/// with the bone. A display is not a child node, and it never enters the scene.
class DisplayManager : public cc::Ref {
public:
    static DisplayManager* create(Bone* bone);
    ~DisplayManager() override;
    bool init(Bone* bone);
    void initDisplayList(const BoneData* boneData);

    // ---- the list; a new display replaces the one at its index, or is appended if there is none
    void addDisplay(DisplayData* displayData, int index);
    void addDisplay(cc::Node* display, int index);   // a skin gets the pose of the skin that it replaces
    void removeDisplay(int index);
    const cc::Vector<DecorativeDisplay*>& getDecorativeDisplayList() const { return _displays; }
    DecorativeDisplay* getDecorativeDisplayByIndex(int index) const { return elementAt(_displays, index); }

    // ---- selection; with `force`, keyframes don't change the display any more
    void changeDisplayWithIndex(int index, bool force);   // shows nothing when the index is outside of the list
    void changeDisplayWithName(const std::string& name, bool force);
    int getCurrentDisplayIndex() const { return _displayIndex; }
    void setForceChangeDisplay(bool force) { _forceChangeDisplay = force; }
    bool isForceChangeDisplay() const { return _forceChangeDisplay; }
    void setCurrentDecorativeDisplay(DecorativeDisplay* display);
    DecorativeDisplay* getCurrentDecorativeDisplay() const { return _current; }

    // ---- the current display
    cc::Node* getDisplayRenderNode() const { return _node; }
    DisplayType getDisplayRenderNodeType() const { return _type; }
    void setVisible(bool visible);   // does nothing without a display; also applies to later displays
    bool isVisible() const { return _visible; }
    cc::Size getContentSize() const { return _node ? _node->getContentSize() : cc::Size::ZERO; }
    cc::Rect getBoundingBox() const { return _node ? _node->getBoundingBox() : cc::Rect::ZERO; }
    cc::Vec2 getAnchorPoint() const { return _node ? _node->getAnchorPoint() : cc::Vec2::ZERO; }
    cc::Vec2 getAnchorPointInPoints() const { return _node ? _node->getAnchorPointInPoints() : cc::Vec2::ZERO; }
    /// Whether the skin contains this point, in world coordinates. If the skin has a child with the tag 0, the area of
    /// that child is tested instead.
    bool containPoint(const cc::Vec2& point) const;
    bool containPoint(float x, float y) const { return containPoint({x, y}); }

    void updateBlending();   // called after the bone's blend function has changed

    // ---- each frame
    void update(float dt, bool moved);
    void draw(cc::Renderer* renderer, const cc::Mat4& armatureTransform);

private:
    DecorativeDisplay* slotAt(int index);
    Pose skinDataFor(const DecorativeDisplay& slot) const;
    void showAgain(int index);
    void prepare(Bone& bone);
    void updateCollider(const Bone& bone);

    cc::WeakPtr<Bone> _bone;
    cc::Vector<DecorativeDisplay*> _displays;
    cc::RefPtr<DecorativeDisplay> _current;
    cc::RefPtr<cc::Node> _node;
    DisplayType _type = DisplayType::NONE;   // the type of _node
    int _displayIndex = -1;
    bool _forceChangeDisplay = false;
    bool _visible = true;
    bool _isUpdating = false;
};

}
