#include "engine/2d/grid/Grid3DEffects.h"
#include "engine/2d/grid/NodeGrid.h"
#include "engine/2d/grid/TileEffects.h"
#include "script/api/common.h"

namespace script {

using namespace cc;

namespace {

using Numbers = std::vector<unsigned>;

/// Returns the numbers in a random order, which depends on the seed of this action.
Numbers shuffle(TileShuffle& self, Numbers numbers, unsigned /*count*/)
{
    self.shuffle(numbers);
    return numbers;
}

}

const Classes effects = {
    CLASS(GridBase, Ref,
        PLAIN(isActive, setActive, getReuseGrid, setReuseGrid, getGridSize, setGridSize, getStep, setStep,
            isTextureFlipped, setTextureFlipped, beforeDraw, afterDraw, blit, reuse, calculateVertexPoints,
            set2DProjection),
        FN(initWithSize, with<Size, Texture2D*, bool>, with<Size>),
        STATIC(create, with<Size, Texture2D*, bool>, with<Size>)),
    CLASS(Grid3D, GridBase, STATIC(create, with<Size, Texture2D*, bool>, with<Size>)),
    CLASS(TiledGrid3D, GridBase, STATIC(create, with<Size, Texture2D*, bool>, with<Size>)),
    CLASS(NodeGrid, Node, PLAIN(create, setTarget, getGrid, setGrid)),

    CLASS(GridAction, ActionInterval, PLAIN(getGrid, reverse)),
    CLASS(Grid3DAction, GridAction, PLAIN(getGrid)),
    CLASS(TiledGrid3DAction, GridAction, PLAIN(getGrid)),
    CLASS(StopGrid, ActionInstant, PLAIN(create)),
    CLASS(ReuseGrid, ActionInstant, PLAIN(create)),

    CLASS(Waves3D, Grid3DAction, PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate),
        STATIC(create, with<float, Size, unsigned, float>)),
    CLASS(Liquid, Grid3DAction, PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate),
        STATIC(create, with<float, Size, unsigned, float>)),
    CLASS(Waves, Grid3DAction, PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate),
        STATIC(create, with<float, Size, unsigned, float, bool, bool>)),
    CLASS(Ripple3D, Grid3DAction,
        PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate, getPosition, setPosition),
        STATIC(create, with<float, Size, Vec2, float, unsigned, float>)),
    CLASS(Twirl, Grid3DAction,
        PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate, getPosition, setPosition),
        STATIC(create, with<float, Size, Vec2, unsigned, float>)),
    CLASS(Lens3D, Grid3DAction, PLAIN(getLensEffect, setLensEffect, setConcave, getPosition, setPosition),
        STATIC(create, with<float, Size, Vec2, float>)),
    CLASS(Shaky3D, Grid3DAction, STATIC(create, with<float, Size, int, bool>)),
    CLASS(FlipX3D, Grid3DAction, STATIC(create, with<float>)),
    CLASS(FlipY3D, FlipX3D, STATIC(create, with<float>)),
    CLASS(PageTurn3D, Grid3DAction, STATIC(create, with<float, Size>)),

    CLASS(ShakyTiles3D, TiledGrid3DAction, STATIC(create, with<float, Size, int, bool>)),
    CLASS(ShatteredTiles3D, TiledGrid3DAction, STATIC(create, with<float, Size, int, bool>)),
    CLASS(WavesTiles3D, TiledGrid3DAction, PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate),
        STATIC(create, with<float, Size, unsigned, float>)),
    CLASS(JumpTiles3D, TiledGrid3DAction, PLAIN(getAmplitude, setAmplitude, getAmplitudeRate, setAmplitudeRate),
        STATIC(create, with<float, Size, unsigned, float>)),
    CLASS(SplitRows, TiledGrid3DAction, STATIC(create, with<float, unsigned>)),
    CLASS(SplitCols, TiledGrid3DAction, STATIC(create, with<float, unsigned>)),
    CLASS(TurnOffTiles, TiledGrid3DAction, PLAIN(turnOnTile, turnOffTile), {"shuffle", calls<shuffle>},
        STATIC(create, with<float, Size>, with<float, Size, unsigned>)),
    CLASS(ShuffleTiles, TiledGrid3DAction, PLAIN(getDelta, placeTile), {"shuffle", calls<shuffle>},
        STATIC(create, with<float, Size, unsigned>)),
    CLASS(FadeOutTRTiles, TiledGrid3DAction, PLAIN(turnOnTile, turnOffTile, transformTile, testFunc),
        STATIC(create, with<float, Size>)),
    CLASS(FadeOutBLTiles, FadeOutTRTiles, STATIC(create, with<float, Size>)),
    CLASS(FadeOutUpTiles, FadeOutTRTiles, PLAIN(transformTile), STATIC(create, with<float, Size>)),
    CLASS(FadeOutDownTiles, FadeOutUpTiles, STATIC(create, with<float, Size>)),
};

}
