#pragma once

#include "bench/Times.h"
#include "engine/renderer/Renderer.h"
#include "tests/support/Stage.h"

#include <cstdio>

/// Prints how long the frames of some scenes take, a row for each.
inline void compareFrames(test::Stage& stage, std::initializer_list<std::pair<const char*, cc::Scene*>> scenes)
{
    constexpr int frames = 300, warmUp = 60;
    std::puts("              frame   99th %   calls   allocations");
    for (const auto& [name, scene] : scenes) {
        stage.run(scene);
        stage.steps(warmUp);
        Times times;
        for (int frame = 0; frame < frames; ++frame) times.measure([&] { stage.step(); });
        std::printf("%-10s %5.2f ms %5.2f ms %7td %13.1f\n", name, times.part(0.5), times.part(0.99),
            stage.director()->getRenderer()->getDrawnBatches(), times.getAllocations());
    }
}
