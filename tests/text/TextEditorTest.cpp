#include "engine/text/TextEditor.h"

#include "engine/base/StringUtils.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;
using enum platform::TextKey;

namespace {

/// The text with "|" at the caret, and "[" at the other end of the selection.
std::string show(const TextEditor& editor)
{
    std::u16string text = editor.getText();
    const std::size_t start = editor.getSelectionStart(), end = editor.getSelectionEnd();
    const bool caretIsFirst = editor.getCaret() == start;
    text.insert(end, caretIsFirst && start != end ? u"[" : u"|");
    if (start != end) text.insert(start, caretIsFirst ? u"|" : u"[");
    std::string utf8;
    cc::StringUtils::UTF16ToUTF8(text, utf8);
    return utf8;
}

struct Key {
    platform::TextKey key;
    bool byWord = false, selecting = false;
};
constexpr bool word = true, extend = true;

}

TEST(TextEditorTest, KeysMoveSelectAndErase)
{
    struct {
        const char16_t* text;
        std::vector<Key> keys;
        const char* outcome;
    } cases[]{
        {u"abc", {}, "abc|"}, {u"abc", {{right}, {left}, {left}}, "a|bc"}, {u"abc", {{start}, {left}, {right}}, "a|bc"},
        {u"abc", {{left}, {eraseLeft}}, "a|c"}, {u"abc", {{left}, {eraseRight}, {eraseRight}}, "ab|"},
        {u"abc", {{left, false, extend}, {left, false, extend}}, "a|bc["},
        {u"abc", {{start, false, extend}, {eraseLeft}}, "|"},
        {u"abcd", {{left}, {left, false, extend}, {left, false, extend}, {left}}, "a|bcd"},
        {u"abcd", {{left}, {left, false, extend}, {left, false, extend}, {right}}, "abc|d"},
        {u"abc", {{start}, {selectAll}}, "[abc|"},
        {u"one, two  three", {{left, word}, {left, word}}, "one, |two  three"},
        {u"one, two  three", {{start}, {right, word}, {right, word}}, "one, two|  three"},
        {u"one two", {{eraseLeft, word}}, "one |"}, {u"one two", {{left, word, extend}}, "one |two["},
        // Characters of several units.
        {u"a\U0001F600", {{left}}, "a|\U0001F600"}, {u"a\U0001F600", {{eraseLeft}}, "a|"},
        {u"ae\u0301", {{left}}, "a|e\u0301"}, {u"\U0001F44D\U0001F3FD", {{eraseLeft}}, "|"},     // a skin tone
        {u"\U0001F468\u200D\U0001F469\u200D\U0001F467x", {{left}, {eraseLeft}}, "|x"},           // a family
        {u"\U0001F1E9\U0001F1EA\U0001F1EB\U0001F1F7", {{eraseLeft}}, "\U0001F1E9\U0001F1EA|"},   // two flags
        // Marks that have keys of their own.
        {u"ที่", {{eraseLeft}}, "ที|"}, {u"ที่", {{left}, {eraseRight}}, "|"}, {u"हिं", {{eraseLeft}}, "हि|"},
        {u"بً", {{eraseLeft}}, "ب|"},
    };
    for (auto& [text, keys, outcome] : cases) {
        TextEditor editor;
        editor.setText(text);
        for (auto& [key, byWord, selecting] : keys) editor.press(key, byWord, selecting);
        EXPECT_EQ(outcome, show(editor));
    }
}

TEST(TextEditorTest, RejectsATextThatIsTooLong)
{
    TextEditor editor;
    editor.setMaxLength(5);
    EXPECT_TRUE(editor.insert(u"abcd"));
    EXPECT_FALSE(editor.insert(u"ef"));
    EXPECT_FALSE(editor.insert(u"\U0001F600"));   // two units
    EXPECT_TRUE(editor.insert(u"e"));
    editor.press(left, false, extend);
    EXPECT_FALSE(editor.insert(u"xy"));
    EXPECT_TRUE(editor.insert(u"x"));
    EXPECT_EQ("abcdx|", show(editor));
    editor.setText(u"longer than that");
    EXPECT_TRUE(editor.press(eraseLeft, false, false));
}

TEST(TextEditorTest, ComposedTextReplacesTheSelection)
{
    const test::Stage stage;   // provides the input method
    TextEditor editor;
    editor.setText(u"ab");
    editor.press(left, false, extend);
    EXPECT_TRUE(editor.compose(u"にほ"));
    EXPECT_EQ(u"aにほ", editor.getText());
    EXPECT_TRUE(editor.compose({}));
    EXPECT_EQ("a|", show(editor));
    editor.compose(u"한");
    EXPECT_FALSE(editor.insert(u"한")) << "it is there already";
    EXPECT_EQ("a한|", show(editor));

    editor.compose(u"글");
    editor.setText(u"a한글");   // for example, by an event handler that had nothing to correct
    EXPECT_EQ("글", editor.endComposing());
    editor.setText(u"new");
    EXPECT_EQ("", editor.endComposing());
    EXPECT_EQ("new|", show(editor));
}

TEST(TextEditorTest, UnfinishedCompositionIsNotPartOfTheText)
{
    const test::Stage stage;
    TextEditor editor;
    editor.setMaxLength(3);
    for (const char16_t* spelling : {u"zhang san feng", u"张 san feng", u"ㄓㄤ ㄙㄢ", u"ｋ", u"việt"}) {
        editor.setText(u"old");
        editor.press(selectAll, false, false);
        EXPECT_FALSE(editor.compose(spelling));
        EXPECT_EQ(u"old", editor.getText());
        EXPECT_EQ(spelling, editor.getView().text);
        EXPECT_TRUE(editor.insert(u"张三丰"));
        EXPECT_EQ("张三丰|", show(editor));
    }
    editor.press(selectAll, false, false);
    editor.compose(u"z");
    EXPECT_TRUE(editor.compose({})) << "the selection is gone";
}

TEST(TextEditorTest, ComposedTextIsCutToTheMaximumLength)
{
    TextEditor editor;
    editor.setMaxLength(5);
    editor.setText(u"to ");
    editor.compose(u"にほん");
    EXPECT_EQ(u"to にほ", editor.getText());
    EXPECT_FALSE(editor.insert(u"にほん"));
    editor.setText(u"to ");
    editor.compose(u"nghi");
    EXPECT_TRUE(editor.insert(u"nghi "));
    EXPECT_EQ("to ng|", show(editor));
    EXPECT_FALSE(editor.compose(u"a"));
    EXPECT_FALSE(editor.insert(u"a"));
}

TEST(TextEditorTest, TheSameTextKeepsTheCaret)
{
    TextEditor editor;
    editor.setText(u"abc");
    editor.press(left, false, false);
    editor.setText(u"abc");
    EXPECT_EQ("ab|c", show(editor));
    editor.setText(u"ABC");
    EXPECT_EQ("ABC|", show(editor));
}
