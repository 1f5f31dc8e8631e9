// Measures frames full of labels, as a ratio to frames with 500 labels that don't change. Also measures the cost of
// long chats and of effects on letters. Run it in the root folder of the project.
#include "engine/ui/text/Text.h"
#include "bench/Times.h"
#include "engine/file/FileUtils.h"
#include "engine/text/FontFreeType.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/rich/RichTextBox.h"
#include "engine/ui/scroll/ListView.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <filesystem>
#include <functional>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, frames = 300, warmUp = 10;
constexpr const char* font = "MicroHei.ttf";

std::string twelveLetters(int seed)
{
    std::string text;
    for (int i = 0; i < 12; ++i) {
        seed = (seed * 75 + 74) % 65537;
        text += char('A' + seed % 26);
    }
    return text;
}

class Bench {
public:
    Bench()
    {
        _stage.director()->setProjection(Director::Projection::_2D);
        FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute("tests/games/text/res/fonts/")});
        std::puts("                                     frame  x still   99th %  allocations");
    }

    void run()
    {
        const auto fileLabel = [](int i) { return Label::createWithTTF(twelveLetters(i), font, 16); };
        const auto systemLabel = [](int i) { return Label::createWithSystemFont(twelveLetters(i), "Sans", 16); };
        const auto change = [](Label* label, int seed) { label->setString(twelveLetters(seed)); };
        Node* still = labels(500, fileLabel);

        compare("500 labels, still", still, nullptr, [](Label*, int) {});
        compare("500 labels, new text", still, labels(500, fileLabel), change);
        compare("500 labels, fading", still, labels(500, fileLabel),
            [](Label* label, int seed) { label->setOpacity(seed); });
        compare("500 labels with shadow", still,
            labels(500,
                [&](int i) {
                    auto* label = fileLabel(i);
                    label->enableShadow();
                    return label;
                }),
            [](Label*, int) {});
        compare("100 system labels, new text", still, labels(100, systemLabel), change);
        compare("100 with outline, new text", still,
            labels(100,
                [&](int i) {
                    auto* label = systemLabel(i);
                    label->enableOutline(Color4B::RED, 2);
                    return label;
                }),
            change);
        compare("5000 letters wrapped, new text", still,
            labels(1,
                [](int) {
                    auto* label = Label::createWithTTF("", font, 16);
                    label->setWidth(400);
                    return label;
                }),
            [](Label* label, int seed) {
                std::string text;
                for (int i = 0; i < 385; ++i) text += twelveLetters(seed + i) + ' ';
                label->setString(text);
            });
        compare("90 letters never seen before", still, labels(1, fileLabel), [](Label* label, int seed) {
            std::string text;
            for (char letter = '!'; letter < '{'; ++letter) text += letter;
            label->setTTFConfig({.fontFilePath = font, .fontSize = 12 + seed % 60, .outlineSize = 1 + seed / 60 % 2});
            label->setString(text);
        });

        const RefPtr longChat = makeChat(400), shortChat = makeChat(10);
        race(
            "a line for a chat of 400 and of 10", [&] { addLine(*longChat); }, [&] { addLine(*shortChat); });
        raceFrames("the same, with a frame of it", *longChat, *shortChat, addLine);
        const RefPtr longList = makeList(400), shortList = makeList(10);
        raceFrames("a row for a list of 400 and of 10", *longList, *shortList, addRow);
        raceFonts("a list of 300 rows, system and file", makeRows);
        raceFonts("a page of 24 paragraphs, the same", makePage);
        const auto distances = FontFreeType::create(font, 50, true, 0),
                   outlines = FontFreeType::create(font, 50, false, 2);
        race(
            "a distance field and an outline", [&] { drawLetter(*distances); }, [&] { drawLetter(*outlines); });
    }

private:
    static void addLine(ui::RichTextBox& chat)
    {
        chat.pushBackElement(ui::RichTextBoxElementText::create(twelveLetters(1), font, 16));
        chat.pushBackElement(ui::RichTextBoxElementBR::create());
        chat.formatText();
    }
    static ui::RichTextBox* makeChat(int lines)
    {
        auto* chat = ui::RichTextBox::create("", font, 16, {400, 600});
        for (int i = 0; i < lines; ++i) addLine(*chat);
        return chat;
    }
    static void addRow(ui::ListView& list)
    {
        list.pushBackCustomItem(ui::Text::create(twelveLetters(1), font, 16));
        list.refreshView();
        list.jumpToBottom();
    }
    static ui::ListView* makeList(int rows)
    {
        auto* list = ui::ListView::create();
        list->setSize({400, 600});
        for (int i = 0; i < rows; ++i) addRow(*list);
        return list;
    }
    /// Each row has an image, three texts and a button.
    static ui::Widget* makeRows(const char* rowFont)
    {
        auto* list = ui::ListView::create();
        list->setSize({400, 600});
        for (int i = 0; i < 300; ++i) {
            auto* row = ui::Layout::create();
            row->setSize({400, 50});
            row->addChild(ui::ImageView::create("digits.png"));
            for (int text = 0; text < 3; ++text)
                row->addChild(ui::Text::create(twelveLetters(3 * i + text), rowFont, 16));
            row->addChild(ui::Button::create("digits.png"));
            list->pushBackCustomItem(row);
        }
        return list;
    }
    /// Most of the page is below the window.
    static ui::Widget* makePage(const char* pageFont)
    {
        auto* page = ui::Layout::create();
        page->setLayoutType(ui::Layout::Type::VERTICAL);
        page->setSize({600, height});
        for (int i = 0; i < 24; ++i) {
            std::string paragraph;
            for (int word = 0; word < 15; ++word) paragraph += twelveLetters(15 * i + word) + ' ';
            auto* text = ui::Text::create(paragraph, pageFont, 20);
            text->setTextAreaSize({600, 0});
            page->addChild(text);
        }
        return page;
    }
    static void drawLetter(Font& from)
    {
        Glyph glyph;
        GlyphPicture picture;
        from.getGlyph('g', glyph, picture);
    }

    /// Measures two functions alternately.
    template<class First, class Second>
    void race(const char* name, First first, Second second, const std::function<void(bool isFirst)>& prepare = {})
    {
        Times firstTimes, secondTimes;
        for (int i = 0; i < 50; ++i) {
            if (prepare) prepare(true);
            firstTimes.measure(first);
            if (prepare) prepare(false);
            secondTimes.measure(second);
        }
        std::printf("%-34s %5.3f ms, %5.2f times as long\n", name, firstTimes.part(0.5),
            firstTimes.part(0.5) / secondTimes.part(0.5));
    }

    /// Measures how long it takes until a new widget is visible, with a system font and with a font file.
    void raceFonts(const char* name, ui::Widget* (*make)(const char* font))
    {
        const auto open = [&](const char* textFont) {
            _stage.scene()->removeAllChildren();
            _stage.scene()->addChild(make(textFont));
            _stage.step();
        };
        race(
            name, [&] { open("Sans"); }, [&] { open(font); });
    }

    /// Measures a change and the frame after it. Each widget is alone in the scene.
    template<class Widget> void raceFrames(const char* name, Widget& first, Widget& second, void (*change)(Widget&))
    {
        const auto frame = [&](Widget& widget) {
            change(widget);
            _stage.step();
        };
        const auto show = [&](bool isFirst) {
            _stage.scene()->removeAllChildrenWithCleanup(false);
            _stage.scene()->addChild(isFirst ? &first : &second);
            _stage.step();
        };
        race(
            name, [&] { frame(first); }, [&] { frame(second); }, show);
    }

    /// Measures alternately with the labels that don't change, so that a busy machine slows down both.
    template<class Update> void compare(const char* name, Node* still, Node* root, Update update)
    {
        Times stillTimes, times;
        for (int frame = 0; frame < warmUp + frames; ++frame) {
            if (frame == warmUp) stillTimes = times = Times();
            measure(stillTimes, still, [] {});
            if (!root) continue;
            measure(times, root, [&] {
                int seed = frame;
                for (Node* label : root->getChildren()) update(static_cast<Label*>(label), seed += 7);
            });
        }
        Times& shown = root ? times : stillTimes;
        std::printf("%-34s %5.2f ms %6.2f %7.2f ms %10.1f\n", name, shown.part(0.5),
            shown.part(0.5) / stillTimes.part(0.5), shown.part(0.99), shown.getAllocations());
    }

    template<class Change> void measure(Times& times, Node* root, Change change)
    {
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(root);
        times.measure([&] {
            change();
            _stage.step();
        });
    }

    template<class Make> Node* labels(int number, Make make)
    {
        RefPtr root = Node::create();
        for (int i = 0; i < number; ++i) {
            auto* label = make(i);
            label->setPosition(80 + i * 37 % (width - 160), 20 + i * 61 % (height - 40));
            root->addChild(label);
        }
        _roots.push_back(root);
        return root;
    }

    test::Stage _stage{width, height};
    std::vector<RefPtr<Node>> _roots;
};

}

int main() { Bench().run(); }
