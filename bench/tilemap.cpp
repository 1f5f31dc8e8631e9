// Measures frames with three layers of 1000 x 1000 tiles, as a ratio to a map that just fills the window.
#include "bench/Times.h"
#include "engine/2d/tilemap/TMXLayer.h"
#include "engine/2d/tilemap/TMXTiledMap.h"
#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/support/Stage.h"

#include <cstdio>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, side = 32, frames = 300, warmUp = 10;

class Bench {
public:
    Bench()
    {
        const std::vector<std::uint8_t> white(2 * side * side * 4, 255);
        Image image;
        image.initWithRawData(white, 2 * side, side, 8);
        TextureCache::getInstance()->addImage(&image, "/tile");
        _stage.director()->setProjection(Director::Projection::_2D);
        std::puts("                                     frame   x small  99th %    tiles  allocations");
    }

    void run()
    {
        struct {
            const char* orientation;
            int columns, rows;   // enough to fill the window
        } const cases[] = {{"orthogonal", 40, 30}, {"isometric", 80, 80}, {"hexagonal", 54, 30}};
        for (const auto& [orientation, columns, rows] : cases)
            compare(orientation, makeMap(orientation, columns, rows), makeMap(orientation, 1000, 1000), 0);
        compare("with 10000 tiles set", makeMap("orthogonal", 40, 30), makeMap("orthogonal", 1000, 1000), 10000);
    }

private:
    static TMXTiledMap* makeMap(const std::string& orientation, int columns, int rows)
    {
        const std::string size = " width='" + std::to_string(columns) + "' height='" + std::to_string(rows) + "'";
        std::string tiles;
        for (int i = 0; i < columns * rows; ++i) tiles += "1,";
        const std::string layer = "<layer" + size + "><data encoding='csv'>" + tiles + "</data></layer>";
        return TMXTiledMap::createWithXML("<map orientation='" + orientation + "'" + size +
                                              " tilewidth='32' tileheight='32'><tileset firstgid='1' tilewidth='32' "
                                              "tileheight='32'><image source='/tile'/></tileset>" +
                                              layer + layer + layer + "</map>",
            "");
    }

    void compare(const char* name, const RefPtr<TMXTiledMap>& small, const RefPtr<TMXTiledMap>& large, int changes)
    {
        Times smallTimes, times;
        for (int frame = 0; frame < warmUp + frames; ++frame) {   // in turn, so that a busy machine slows down both
            if (frame == warmUp) smallTimes = times = Times();
            measure(smallTimes, small, frame, 0);
            measure(times, large, frame, changes);
        }
        std::printf("%-34s %5.2f ms %8.2f %7.2f %8td %12.1f\n", name, times.part(0.5),
            times.part(0.5) / smallTimes.part(0.5), times.part(0.99),
            _stage.director()->getRenderer()->getDrawnVertices() / 6, times.getAllocations());
    }

    /// Scrolls around the middle of the map, 3 pixels a frame.
    void measure(Times& times, TMXTiledMap* map, int frame, int changes)
    {
        auto* layer = static_cast<TMXLayer*>(map->getChildren().front());
        const Size& size = map->getMapSize();
        const Vec2 middle = layer->getPositionAt(Vec2(size.width / 2, size.height / 2));
        const float distance = 3 * (frame % 50) - 75;
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(map);
        times.measure([&] {
            map->setPosition(Vec2(width / 2 + distance, height / 2 + distance) - middle);
            for (int i = 0; i < changes; ++i) layer->setTileGID(1 + frame % 2, Vec2(450 + i % 100, 450 + i / 100));
            _stage.step();
        });
    }

    test::Stage _stage{width, height};
};

}

int main() { Bench().run(); }
