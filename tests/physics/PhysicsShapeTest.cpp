#include "tests/physics/World.h"

namespace test {

static const std::vector<Vec2> square{{0, 0}, {2, 0}, {2, 2}, {0, 2}};

TEST(PhysicsShape, KnowsItsGeometry)
{
    auto* box = PhysicsShapeBox::create({4, 2}, {3, 0, 0}, {10, 0});
    EXPECT_EQ(Size(4, 2), box->getSize());
    EXPECT_EQ((std::vector<Vec2>{{8, -1}, {8, 1}, {12, 1}, {12, -1}}), box->getPoints());
    EXPECT_EQ(Vec2(10, 0), box->getOffset());
    EXPECT_EQ(8, box->getArea());
    EXPECT_EQ(24, box->getMass());
    EXPECT_TRUE(box->containsPoint({9, 0.5f}));
    EXPECT_FALSE(box->containsPoint({0, 0}));

    auto* circle = PhysicsShapeCircle::create(2);
    EXPECT_EQ(PHYSICSSHAPE_MATERIAL_DEFAULT, circle->getMaterial());
    EXPECT_EQ(2, circle->getRadius());
    EXPECT_NEAR(4 * M_PI, circle->getArea(), 0.001f);
    EXPECT_EQ(PHYSICS_INFINITY, PhysicsShapeCircle::create(2, {PHYSICS_INFINITY, 0, 0})->getMoment());

    auto* segment = PhysicsShapeEdgeSegment::create({0, 0}, {4, 2}, {1, 0, 0});
    EXPECT_EQ(Vec2(2, 1), segment->getCenter());
    EXPECT_EQ(Vec2(4, 2), segment->getPointB());
    EXPECT_EQ(PHYSICS_INFINITY, segment->getMass());
    segment->setDensity(2);
    EXPECT_EQ(PHYSICS_INFINITY, segment->getMass());
}

TEST(PhysicsShape, PolygonsKeepTheirPointsWhicheverWayRound)
{
    std::vector<Vec2> clockwise(square.rbegin(), square.rend());
    for (const auto& points : {square, clockwise}) {
        auto* polygon = PhysicsShapePolygon::create(points, {1, 0, 0});
        EXPECT_EQ(points, polygon->getPoints());
        EXPECT_EQ(4, polygon->getMass());
        EXPECT_TRUE(near({1, 1}, polygon->getCenter()));
        EXPECT_EQ(Vec2(), polygon->getPoint(4));
        EXPECT_TRUE(polygon->containsPoint({0.5f, 0.5f}));
    }
    std::vector<Vec2> dented{{0, 0}, {2, 0}, {1, 0.5f}, {0, 2}};   // a concave polygon collides like its convex hull
    EXPECT_EQ((std::vector<Vec2>{{0, 0}, {2, 0}, {0, 2}}), PhysicsShapePolygon::create(dented)->getPoints());
}

TEST(PhysicsShape, RecentersPoints)
{
    auto points = square;
    PhysicsShape::recenterPoints(points);
    EXPECT_EQ((std::vector<Vec2>{{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}), points);
    PhysicsShape::recenterPoints(points, {10, 10});
    EXPECT_EQ(Vec2(9, 9), points[0]);
}

TEST(PhysicsShape, CountsThePointsOfEdges)
{
    std::vector<Vec2> points{{0, 0}, {1, 0}, {2, 1}, {1, 2}, {0, 2}};
    EXPECT_EQ(points, PhysicsShapeEdgePolygon::create(points)->getPoints());
    EXPECT_EQ(points, PhysicsShapeEdgeChain::create(points)->getPoints());
    EXPECT_EQ(4, PhysicsShapeEdgeBox::create({3, 3})->getPointsCount());
}

class Shape : public World {};

TEST_F(Shape, FlatOnesCollideWithoutHarm)
{
    std::vector<Vec2> line{{-5, 0}, {0, 0}, {5, 0}}, dot{{0, 0}, {0, 0}, {0, 0}};
    addGround();
    for (PhysicsBody* body : Vector<PhysicsBody*>{PhysicsBody::createBox({}), PhysicsBody::createBox({10, 0}),
             PhysicsBody::createCircle(0), PhysicsBody::createPolygon(line), PhysicsBody::createPolygon(dot)}) {
        Node* node = add(body, {100, 20});
        pass(200);
        EXPECT_NEAR(1, node->getPositionY(), 0.5f);
        node->removeFromParent();
    }
    EXPECT_EQ(nullptr, PhysicsBody::createPolygon({}));
    EXPECT_EQ(nullptr, PhysicsBody::createCircle(-1));
    EXPECT_EQ(nullptr, PhysicsBody::createEdgeChain(std::span(line).first(1)));
    EXPECT_EQ(nullptr, PhysicsBody::createEdgePolygon({}));
}

}
