#include "engine/2d/menu/MenuItem.h"
#include "engine/base/WeakPtr.h"
#include "engine/controls/Control.h"
#include "tests/builder/BuilderTest.h"

using namespace cc;
using namespace ccb;
using test::Record, test::SceneFile;

namespace {

using ReaderTest = BuilderTest;
using Texts = std::vector<std::string>;

Texts texts(const ValueVector& values)
{
    Texts result;
    for (const Value& value : values) result.push_back(value.asString());
    return result;
}

/// Records the names that the reader requests, if they begin with its own name. Rejects all others.
struct Witness : Node, CCBMemberVariableAssigner, CCBSelectorResolver, NodeLoaderListener {
    static inline Texts heard;
    std::string name;

    explicit Witness(std::string name) : name(std::move(name)) {}
    bool takes(const std::string& what, const std::string& more = "")
    {
        if (what.starts_with(name)) heard.push_back(what + more);
        return what.starts_with(name);
    }
    template<class Handler> Handler handler(const std::string& what)
    {
        return what.starts_with(name) ? Handler([=](auto...) { heard.push_back(what); }) : nullptr;
    }

    bool assignMemberVariable(Ref*, const std::string& member, Node*) override { return takes(member); }
    bool assignCustomProperty(Ref*, const std::string& property, const Value& value) override
    {
        return takes(property, "=" + value.asString());
    }
    MenuHandler resolveMenuItemSelector(Ref*, const std::string& what) override { return handler<MenuHandler>(what); }
    ControlHandler resolveControlSelector(Ref*, const std::string& what) override
    {
        return handler<ControlHandler>(what);
    }
    void afterNodeLoaded(Node* node, NodeLoader*) override
    {
        heard.push_back(name + " has " + std::to_string(node->getChildrenCount()));
    }
};

struct WitnessLoader : NodeLoader {
    Node* createNode(Node*, CCBContext&) override { return autoreleased<Witness>("root"); }
};

}

TEST_F(ReaderTest, FindsAFileWithOrWithoutItsExtension)
{
    save("scene", {{.properties = {{SIZE, "contentSize", {100, 100, 1}}}}});
    EXPECT_EQ(Size(480, 320), reader->readNodeGraphFromFile("scene")->getContentSize());
    EXPECT_EQ(Size(9, 8), reader->readNodeGraphFromFile("scene.ccbi", nullptr, {9, 8})->getContentSize());
    for (const char* name : {"", "scene.CCBI", "missing"}) EXPECT_FALSE(reader->readNodeGraphFromFile(name)) << name;
    EXPECT_FALSE(autoreleased<CCBReader>()->readNodeGraphFromFile("scene"));
    EXPECT_TRUE(hasLogged("has no node loaders"));
}

TEST_F(ReaderTest, ReplacesANodeByItsEmbeddedFile)
{
    save("v1.0/panel",
        {{.properties = {{SIZE, "contentSize", {50, 50, 1}}, {CHECK, "visible", {0}}, {BYTE, "opacity", {10}}},
             .children = {{}},
             .extra = {{COLOR3, "color", {1, 1, 1}}}},
            {{"idle", 1}}, 0});
    Record panel = embed("panel.ccb");
    panel.properties.insert(panel.properties.end(),
        {{POSITION, "position", {3, 4, 0}}, {SCALE_LOCK, "scale", {2, 3, 0}}, {INTEGER, "tag", {5}}});
    panel.extra = {{COLOR3, "color", {9, 9, 9}}, {BYTE, "opacity", {200}}};
    panel.tracks = {{0, DEGREES, "rotation", {{0, {45}}}}};
    reader->setCCBRootPath("v1.0/");
    Node* root = read(
        {{.properties = {{SIZE, "contentSize", {80, 60, 0}}}, .children = {panel, embed("panel")}}, {{"show", 1}}, 0});

    Node *first = root->getChildByTag(5), *second = root->getChildren()[1];
    EXPECT_EQ(Size(40, 30), first->getContentSize());
    EXPECT_EQ(Vec2(3, 4), first->getPosition());
    EXPECT_TRUE(first->isVisible() && first->getScaleY() == 3 && first->getRotation() == 45);
    EXPECT_EQ(Color3B(9, 9, 9), first->getColor());   // the panel allows overriding its colour
    EXPECT_EQ(10, first->getOpacity());               // but not its opacity
    EXPECT_EQ(Color3B(1, 1, 1), second->getColor());
    EXPECT_STREQ("show", managerOf(root)->getRunningSequenceName());
    EXPECT_STREQ("idle", managerOf(second)->getRunningSequenceName());
    EXPECT_NE(managerOf(first), managerOf(second));
    EXPECT_FALSE(first->getChildren()[0]->getUserObject());
    EXPECT_EQ("", takeLog());
    root->cleanup();
}

TEST_F(ReaderTest, UsesAnEmptyNodeForAnUnreadableEmbeddedFile)
{
    folder.write("cut.ccbi", write(SceneFile{}).substr(0, 12));
    for (const char* file : {"missing.ccb", "cut.ccb"}) {
        Node* root = read({{.children = {embed(file), {"CCSprite"}}}});
        ASSERT_EQ(2, root->getChildrenCount());
        const Node& placeholder = *root->getChildren()[0];
        EXPECT_EQ(typeid(Node), typeid(placeholder));
    }
    EXPECT_TRUE(hasLogged("cut.ccbi: ends too early"));
}

TEST_F(ReaderTest, PlaysTheTimelineIfTheRootIsAnEmbeddedFile)
{
    save("inner", {{}, {{"inner", 1}}, 0});
    Node* root = read({embed("inner.ccb"), {{"outer", 0.1}}, 0});
    stage.scene()->addChild(root);
    stage.steps(10);
    EXPECT_EQ(root, managerOf(root)->getRootNode());
    EXPECT_EQ("outer", managerOf(root)->getLastCompletedSequenceName());
}

TEST_F(ReaderTest, ConnectsNativeObjects)
{
    auto* library = autoreleased<NodeLoaderLibrary>();
    library->registerDefaultNodeLoaders();
    library->registerNodeLoader("Witness", autoreleased<WitnessLoader>());
    auto *owner = autoreleased<Witness>("owner"), *helper = autoreleased<Witness>("helper");
    reader = autoreleased<CCBReader>(library, helper, helper, helper);
    const auto ofOwner = TargetType::OWNER;
    const SceneFile scene{{.className = "Witness",
        .properties = {{INTEGER, "rootLives", {3}}, {BYTE, "rootByte", {1}}},
        .children = {
            {.className = "CCMenuItemImage", .properties = {{BLOCK, "block", {"rootTap", 1}}}, .member = "rootItem"},
            {.className = "CCControlButton",
                .properties = {{BLOCK_CONTROL, "ccControl", {"helperPress", 2, 32}}},
                .member = "ownerButton",
                .memberOf = ofOwner},
            {.className = "Witness",
                .properties = {{STRING, "helperWord", {"hi"}}},
                .member = "helperNode",
                .memberOf = ofOwner}}}};

    Witness::heard = {};
    Node* root = read(scene, owner);
    EXPECT_EQ((Texts{"rootLives=3", "rootItem", "helper has 0", "ownerButton", "helper has 2", "helperNode",
                  "helperWord=hi", "root has 0", "root has 3"}),
        std::exchange(Witness::heard, {}));

    static_cast<MenuItem*>(root->getChildren()[0])->activate();
    for (int event : {1, 32})
        static_cast<extension::Control*>(root->getChildren()[1])->sendActionsForControlEvents(event);
    EXPECT_EQ((Texts{"rootTap", "helperPress"}), std::exchange(Witness::heard, {}));

    read(scene);   // without an owner, names for the owner are ignored
    EXPECT_EQ(0, std::ranges::count(Witness::heard, "helperNode"));
}

TEST_F(ReaderTest, ListsOutletsAndCallbacksForScripts)
{
    const Record button{.className = "CCControlButton",
        .properties = {{BLOCK_CONTROL, "ccControl", {"onBuy", 2, 32}}},
        .member = "buy",
        .memberOf = TargetType::OWNER};
    save("shop", {.root = button, .controller = "Shop"});
    const SceneFile scene{
        .root = {.children = {embed("shop.ccb"), {"CCMenuItemImage", {{BLOCK, "block", {"onBack", 2}}}},
                     {"CCMenuItemImage", {{BLOCK, "block", {"onHelp", 1}}}}},
            .member = "self"},
        .timelines = {{.name = "in", .duration = 1, .callbacks = {{0, "done", 2}, {1, "done", 2}}}},
        .controller = "Title"};

    Node* root = read(scene);
    const auto& children = root->getChildren();
    EXPECT_EQ((Texts{"buy"}), texts(reader->getOwnerOutletNames()));
    EXPECT_EQ((Texts{"onBuy", "onBack"}), texts(reader->getOwnerCallbackNames()));
    EXPECT_EQ((Texts{"32", "1"}), texts(reader->getOwnerCallbackControlEvents()));
    EXPECT_TRUE(std::ranges::equal(reader->getOwnerCallbackNodes(), std::array{children[0], children[1]}));
    EXPECT_TRUE(std::ranges::equal(reader->getNodesWithAnimationManagers(), std::array{children[0], root}));
    EXPECT_EQ("Shop", reader->getAnimationManagersForNodes()[0]->getDocumentControllerName());

    CCBAnimationManager* manager = managerOf(root);
    EXPECT_EQ("Title", manager->getDocumentControllerName());
    EXPECT_EQ((Texts{"self"}), texts(manager->getDocumentOutletNames()));
    EXPECT_EQ(root, manager->getDocumentOutletNodes()[0]);
    EXPECT_EQ((Texts{"onHelp"}), texts(manager->getDocumentCallbackNames()));
    EXPECT_EQ((Texts{"2:done", "2:done"}), texts(manager->getKeyframeCallbacks()));

    const WeakPtr<Node> first(root);
    read(scene, Node::create());   // an owner makes no difference
    EXPECT_EQ((Texts{"onBuy", "onBack"}), texts(reader->getOwnerCallbackNames()));
    stage.step();
    EXPECT_FALSE(first.get()) << "a root that is its own outlet must still die";
}

TEST_F(ReaderTest, RejectsDamagedAndHostileFiles)
{
    const std::string head = std::string("ibcc\x0C") + '\0', sound = write(SceneFile{});
    Record deep;
    for (int i = 0; i < 200; ++i) deep = {.children = {deep}};
    save("self", {{.children = {embed("self.ccb"), embed("self.ccb")}}});
    save("many", {{.children = std::vector<Record>(400)}});
    const test::Property longText{STRING, "text", {std::string(60000, 'x')}, 2};

    const struct {
        std::string bytes, message;
    } cases[] = {
        {"", "no such builder scene"},
        {"ccbi" + sound.substr(4), "is not a builder scene"},
        {"ibcc" + test::unsignedCode(4) + sound.substr(5),
            "WARNING! Incompatible ccbi file version (file: 4 reader: 5)"},
        {"ibcc", "ends too early"},
        {sound.substr(0, sound.size() - 1), "ends too early"},
        {head + test::unsignedCode(4000000000), "has a list that is longer than the file"},
        {head + "\x02\xFF\xFFshort", "ends too early"},
        {head + "\x01\x01\x02\x0C", "names a text that it doesn't have"},
        {write(SceneFile{{"Unheard"}}), "no corresponding node loader for Unheard"},
        {write(SceneFile{{.children = {{"Unheard"}, {}}}}), "no corresponding node loader for Unheard"},
        {write(SceneFile{deep}), "is nested too deeply"},
        {write(SceneFile{embed("self.ccb")}), "embeds itself"},
        {write(SceneFile{{.children = std::vector(400, embed("many.ccb"))}}), "has too many nodes"},
        {write(SceneFile{{.properties = std::vector(2000, longText)}}), "has too much text"},
    };
    for (const auto& [bytes, message] : cases) {
        EXPECT_FALSE(read(bytes)) << message;
        EXPECT_EQ(1, log.lines.size()) << message;
        EXPECT_TRUE(hasLogged(message));
    }
    EXPECT_TRUE(read(sound));
}

TEST_F(ReaderTest, DestroysAllNodesIfLoadingFails)
{
    struct Watcher : NodeLoaderListener {
        WeakPtr<Node> last;
        void afterNodeLoaded(Node* node, NodeLoader*) override { last = node; }
    } watcher;
    reader = autoreleased<CCBReader>(NodeLoaderLibrary::getInstance(), nullptr, nullptr, &watcher);
    save("playing", {.root = {.member = "m", .memberOf = TargetType::OWNER},
                        .timelines = {{"loop", 1, 0}},
                        .autoPlay = 0,
                        .controller = "A"});
    EXPECT_FALSE(read({.root = {.children = {embed("playing.ccb"), {"Unheard"}}}, .controller = "B"}));
    EXPECT_TRUE(watcher.last.get() && reader->getOwnerOutletNames().empty());
    stage.step();
    EXPECT_FALSE(watcher.last.get());
}
