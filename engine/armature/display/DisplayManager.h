#pragma once

#include "engine/armature/display/DecorativeDisplay.h"
#include "engine/base/WeakPtr.h"

namespace ccs {

class Bone;

/// The list of what a bone can show: skins, armatures, particles or any other node. It shows one of them, and keeps
/// that in step with the bone. A display is no child of anything and never enters the scene.
class DisplayManager : public cc::Ref {
public:
    static DisplayManager* create(Bone* bone);
    ~DisplayManager() override;
    bool init(Bone* bone);
    void initDisplayList(const BoneData* boneData);

    // ---- the list; a display replaces the one at its index, and is appended when there is none
    void addDisplay(DisplayData* displayData, int index);
    void addDisplay(cc::Node* display, int index);   // a skin takes the place of the picture that was there
    void removeDisplay(int index);
    const cc::Vector<DecorativeDisplay*>& getDecorativeDisplayList() const { return _displays; }
    DecorativeDisplay* getDecorativeDisplayByIndex(int index) const { return elementAt(_displays, index); }

    // ---- choosing; what is forced stays, whatever keyframes say
    void changeDisplayWithIndex(int index, bool force);   // one outside of the list shows nothing
    void changeDisplayWithName(const std::string& name, bool force);
    int getCurrentDisplayIndex() const { return _displayIndex; }
    void setForceChangeDisplay(bool force) { _forceChangeDisplay = force; }
    bool isForceChangeDisplay() const { return _forceChangeDisplay; }
    void setCurrentDecorativeDisplay(DecorativeDisplay* display);
    DecorativeDisplay* getCurrentDecorativeDisplay() const { return _current; }

    // ---- what is shown
    cc::Node* getDisplayRenderNode() const { return _node; }
    DisplayType getDisplayRenderNodeType() const { return _type; }
    void setVisible(bool visible);   // only while there is something; it holds for later displays too
    bool isVisible() const { return _visible; }
    cc::Size getContentSize() const { return _node ? _node->getContentSize() : cc::Size::ZERO; }
    cc::Rect getBoundingBox() const { return _node ? _node->getBoundingBox() : cc::Rect::ZERO; }
    cc::Vec2 getAnchorPoint() const { return _node ? _node->getAnchorPoint() : cc::Vec2::ZERO; }
    cc::Vec2 getAnchorPointInPoints() const { return _node ? _node->getAnchorPointInPoints() : cc::Vec2::ZERO; }
    /// Whether this point of the world lies on its skin, or on the skin's child with the tag 0 if it has one.
    bool containPoint(const cc::Vec2& point) const;
    bool containPoint(float x, float y) const { return containPoint({x, y}); }

    void updateBlending();   // after that of the bone has changed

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
    DisplayType _type = DisplayType::NONE;   // tells the class of that node
    int _displayIndex = -1;
    bool _forceChangeDisplay = false;
    bool _visible = true;
    bool _isUpdating = false;
};

}
