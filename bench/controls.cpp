// Measures frames full of nine-slice sprites or buttons, as a ratio to frames with 1000 sprites, and how long it takes
// to type a letter in an edit box. Run it in the root folder of the project.
#include "bench/Times.h"
#include "engine/controls/EditBox.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/text/Label.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <filesystem>
#include <functional>

using namespace cc;
using namespace cc::extension;

namespace {

constexpr int width = 960, height = 640, frames = 300, framesInTurn = 30;
constexpr const char* font = "text/res/fonts/MicroHei.ttf";
constexpr const char* picture = "widgets/res/button.png";

Vec2 placeOf(int i) { return Vec2(float(20 + i * 37 % (width - 40)), float(20 + i * 61 % (height - 40))); }

Node* scatter(int number, const std::function<Node*()>& make)
{
    auto* root = Node::create();
    for (int i = 0; i < number; ++i) {
        Node* node = make();
        node->setPosition(placeOf(i));
        node->setScale(0.25f);   // or most of the time would be spent on filling pixels
        root->addChild(node);
    }
    return root;
}

class Bench {
public:
    Bench()
    {
        _stage.director()->setProjection(Director::Projection::_2D);
        FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute("tests/games/")});
        _sprites = scatter(1000, [] { return Sprite::create(picture); });
        std::puts("                                       frame  x sprites   99th %  allocations  draw calls");
    }

    void run()
    {
        const auto nothing = [](Node*, int) {};
        const auto slice = [] { return Scale9Sprite::create(picture); };
        compare("1000 nine-slices, still", scatter(1000, slice), nothing);
        compare("1000 nine-slices, resized", scatter(1000, slice), [](Node* root, int frame) {
            for (Node* child : root->getChildren()) child->setContentSize(Size(44 + frame % 8, 44));
        });

        const auto button = [&] { return ControlButton::create(Label::createWithTTF("Play", font, 16), slice()); };
        compare("500 buttons, still", scatter(500, button), nothing);
        compare("500 buttons, one pressed", scatter(500, button), [this](Node*, int frame) {
            const Vec2 position = placeOf(frame);
            _stage.tap(position.x, position.y);
        });

        for (const int letters : {100, 10000}) {
            compareTyping("system font", "Sans", letters);
            compareTyping("font file", font, letters);
        }
    }

private:
    /// Types in the middle of the text.
    void compareTyping(const std::string& kind, const char* fontName, int letters)
    {
        auto* box = EditBox::create({400, 44}, Scale9Sprite::create(picture));
        box->setPosition(width / 2, height / 2);
        box->setFont(fontName, 20);
        std::string text;
        while (std::ssize(text) < letters) text += "some word ";
        box->setText(text);
        auto* keyboard = platform::Platform::getInstance()->surface().listener;
        show(box);
        box->openKeyboard();
        for (int i = 0; i < letters / 10; ++i) keyboard->editText(platform::TextKey::left, true, false);

        const std::string name = "typing in " + std::to_string(letters) + " letters, " + kind;
        compare(name.c_str(), box, [&](Node*, int frame) {
            box->openKeyboard();
            if (frame % 2) keyboard->editText(platform::TextKey::eraseLeft, false, false);
            else keyboard->insertText("x");
        });
    }

    void compare(const char* name, Node* root, const std::function<void(Node* root, int frame)>& update)
    {
        const RefPtr keep(root);
        Times sprites, controls;
        for (int frame = 0; frame < frames; ++frame) {
            if (frame % framesInTurn == 0) {   // so that a busy machine slows down both
                show(_sprites);
                for (int i = 0; i < framesInTurn; ++i) sprites.measure([&] { _stage.step(); });
                show(root);
            }
            controls.measure([&] {
                update(root, frame);
                _stage.step();
            });
        }
        const double time = controls.part(0.5);
        std::printf("%-36s %5.2f ms %10.2f %8.2f %12.1f %11td\n", name, time, time / sprites.part(0.5),
            controls.part(0.99), controls.getAllocations(), _stage.director()->getRenderer()->getDrawnBatches());
    }

    void show(Node* root)
    {
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(root);
        _stage.steps(2);
    }

    test::Stage _stage{width, height};
    RefPtr<Node> _sprites;
};

}

int main() { Bench().run(); }
