// Measures how long it takes to build, show and take apart a tree, in nanoseconds for each node. In a wide tree, all
// nodes have the same parent. In a deep tree, each node is the parent of the next one. A deep tree may take longer
// because of cache misses, but the time for a node must not grow with the depth.
#include "bench/Times.h"
#include "tests/support/Stage.h"

#include <cstdio>

using namespace cc;

namespace {

/// Prints the time that the work takes for each node.
template<class Work> void measure(std::size_t nodes, Work&& work)
{
    const double start = milliseconds();
    work();
    std::printf(" %8.0f", (milliseconds() - start) * 1e6 / double(nodes));
}

void measureTree(const char* name, int number, bool isDeep)
{
    test::Stage stage;
    std::printf("%-6s %6d", name, number);
    RefPtr<Node> root = Node::create();
    std::vector<RefPtr<Node>> nodes;
    for (int i = 0; i < number; ++i) nodes.emplace_back(Node::create());
    const auto build = [&] {
        for (int i = 0; i < number; ++i) (isDeep && i > 0 ? nodes[i - 1] : root)->addChild(nodes[i]);
    };

    measure(number, build);
    measure(number, [&] { stage.scene()->addChild(root); });
    stage.step();
    measure(number, [&] { stage.step(); });
    measure(number, [&] { root->removeFromParent(); });
    measure(number, [&] {
        for (int i = number; i-- > 0;) nodes[i]->removeFromParent();
    });
    stage.scene()->addChild(root);
    measure(number, build);
    nodes.clear();
    measure(number, [&] {
        root->removeFromParent();
        root = nullptr;
    });
    std::puts("");
}

}

int main()
{
    std::puts("               build     show    frame     hide    apart   build in a scene   destroy");
    for (const int number : {2000, 20000}) {
        measureTree("wide", number, false);
        measureTree("deep", number, true);
    }
}
