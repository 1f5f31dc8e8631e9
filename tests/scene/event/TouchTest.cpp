#include "engine/scene/event/Touch.h"

#include "engine/math/View.h"

#include <gtest/gtest.h>

using namespace cc;

TEST(TouchTest, ReturnsItsPreviousAndItsFirstPosition)
{
    View::size = {100, 100};
    View::matrices.setOrthographic(View::size);
    auto touch = makeRef<Touch>();
    touch->setTouchInfo(2, 10, 20);
    touch->setTouchInfo(2, 15, 25);
    EXPECT_EQ(touch->getID(), 2);
    EXPECT_EQ(touch->getStartLocationInView(), Vec2(10, 20));
    EXPECT_EQ(touch->getPreviousLocationInView(), Vec2(10, 20));
    EXPECT_NEAR(touch->getDelta().x, 5, 0.1);
    EXPECT_NEAR(touch->getDelta().y, -5, 0.1) << "y goes upwards in the scene";
    View::reset();
}
