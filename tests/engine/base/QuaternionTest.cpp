/*
 * Checks rotations, matrices and bounds, mostly by moving points and comparing where they land
 * rather than comparing components. Angles are in degrees, with X to the right, Y up and Z
 * forward. The same table of angles runs through the Euler and matrix tests, so a new entry there
 * extends them together.
 */
#include "engine/base/Bounds.h"
#include <gtest/gtest.h>

using namespace tarnwick;

namespace
{

void expectNear(const Vector3& a, const Vector3& b, float within = 1e-4f)
{
    EXPECT_NEAR(a.X, b.X, within);
    EXPECT_NEAR(a.Y, b.Y, within);
    EXPECT_NEAR(a.Z, b.Z, within);
}

// At an X of 90 or 270, the turns around Y and Z have the same effect and cannot be told apart.
// Those entries have a Z of 0, since reading back puts the whole turn into Y.
const Vector3 Angles[] = {{0, 0, 0},      {30, 0, 0},  {0, 120, 0},  {0, 0, 45},   {30, 120, 45}, {330, 200, 10},
                          {80, 300, 200}, {90, 40, 0}, {270, 40, 0}, {90, 200, 0}, {0, 180, 0},   {0, 0, 180}};

} // namespace

TEST(Quaternion, AppliesZThenXThenY)
{
    expectNear(Quaternion::FromEuler({0, 90, 0}) * Vector3::Forward(), Vector3::Right());
    expectNear(Quaternion::FromEuler({90, 0, 0}) * Vector3::Forward(), -Vector3::Up());
    expectNear(Quaternion::FromEuler({0, 0, 90}) * Vector3::Right(), Vector3::Up());
    for (const Vector3& e : Angles)
    {
        // Products apply from right to left, so Z comes first here.
        Quaternion apart = Quaternion::AroundAxis(e.Y, Vector3::Up()) * Quaternion::AroundAxis(e.X, Vector3::Right()) *
                           Quaternion::AroundAxis(e.Z, Vector3::Forward());
        EXPECT_LT(AngleBetween(apart, Quaternion::FromEuler(e)), 0.2f);
        expectNear(apart * Vector3(1, 2, 3), Quaternion::FromEuler(e) * Vector3(1, 2, 3));
    }
}

TEST(Quaternion, ReadsBackTheAnglesItWasMadeOf)
{
    for (const Vector3& e : Angles)
    {
        Vector3 read = Quaternion::FromEuler(e).Euler();
        for (int axis = 0; axis < 3; ++axis)
        {
            // Angles are compared around the circle, as 359.99 and 0 are nearly the same; the
            // range is checked separately.
            EXPECT_NEAR(DeltaAngle(read[axis], e[axis]), 0, 0.05f) << e.X << ' ' << e.Y << ' ' << e.Z;
            EXPECT_GE(read[axis], 0);
            EXPECT_LT(read[axis], 360);
        }
    }
}

TEST(Quaternion, LooksAlongADirection)
{
    // The last two run along the up axis, where the usual way of finding the right-hand side
    // yields nothing.
    for (const Vector3& way : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, -1), Vector3(1, 2, 3),
                               Vector3(-1, -5, 0.1f), Vector3(0, 1, 0), Vector3(0, -1, 0)})
        expectNear(Quaternion::Look(way) * Vector3::Forward(), way.Unit());
    expectNear(Quaternion::Look({1, 1, 0}) * Vector3::Right(), {0, 0, -1}); // the horizon stays level
    EXPECT_EQ(Quaternion::Look({}), Quaternion());
}

TEST(Quaternion, TurnsFromOneDirectionOntoAnother)
{
    // The list contains opposite pairs, for which countless axes would do and the cross product is
    // zero.
    const Vector3 ways[] = {{0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}, {1, 2, 3}, {-1, -2, -3}};
    for (const Vector3& from : ways)
        for (const Vector3& to : ways)
            expectNear(Quaternion::FromTo(from, to) * from.Unit(), to.Unit(), 0.002f);
}

TEST(Quaternion, InterpolatesTheShortWay)
{
    // From 350 to 10 the short way is 20 degrees through 0, so half of it is 0 and a quarter is
    // 355. A share of 7 counts as 1, and a step of 50 stops at the target.
    Quaternion a = Quaternion::FromEuler({0, 350, 0}), b = Quaternion::FromEuler({0, 10, 0});
    EXPECT_NEAR(DeltaAngle(Lerp(a, b, 0.5f).Euler().Y, 0), 0, 0.05f);
    EXPECT_NEAR(DeltaAngle(Slerp(a, b, 0.25f).Euler().Y, 355), 0, 0.05f);
    EXPECT_NEAR(Lerp(a, b, 7).Euler().Y, 10, 0.05f);
    EXPECT_NEAR(DeltaAngle(RotateTowards(a, b, 5).Euler().Y, 355), 0, 0.05f);
    EXPECT_EQ(RotateTowards(a, b, 50), b);
}

TEST(Matrix, TakesApartWhatItWasMadeOf)
{
    // A mirrored matrix could be read with the minus sign on another axis and a different
    // rotation; the reading must put it on X.
    for (const Vector3& e : Angles)
        for (const Vector3& scale : {Vector3(1, 1, 1), Vector3(2, 0.5f, 3), Vector3(-2, 1, 1)})
        {
            Quaternion rotation = Quaternion::FromEuler(e);
            Matrix m = Matrix::Of({1, 2, 3}, rotation, scale);
            EXPECT_LT(AngleBetween(m.Rotation(), rotation), 0.2f);
            expectNear(m.Scale(), scale);
            expectNear(m.Inverse().Point(m.Point({4, 5, 6})), {4, 5, 6}, 1e-3f);
            expectNear(m.Point({4, 5, 6}), rotation * Scale({4, 5, 6}, scale) + Vector3(1, 2, 3), 1e-3f);
        }
}

TEST(Matrix, AFlattenedOneInvertsToZerosAlongTheLostAxis)
{
    Matrix flat = Matrix::Of({1, 2, 3}, Quaternion::FromEuler({0, 90, 0}), {2, 0, 2});
    // The height of 5 is lost in the scale of 0 and comes back as 0, not as a division by zero.
    expectNear(flat.Inverse().Point(flat.Point({4, 5, 6})), {4, 0, 6});
}

TEST(Bounds, FollowATurn)
{
    Bounds box = Bounds::Around({1, 0, 0}, {2, 4, 6});
    // The quarter turn takes X to -Z, so the centre goes from (1, 0, 0) to (0, 0, -1) before the
    // move up by 10, and the width and depth of 2 and 6 change places.
    Bounds turned = box.Transformed(Matrix::Of({0, 10, 0}, Quaternion::FromEuler({0, 90, 0}), Vector3::One()));
    expectNear(turned.Centre(), {0, 10, -1});
    expectNear(turned.Size(), {6, 4, 2});
    EXPECT_TRUE(Bounds().Transformed(Matrix()).IsEmpty());
    Bounds grown;
    grown.Add(Bounds());
    EXPECT_TRUE(grown.IsEmpty());
    // Had the empty bounds counted as a point at the origin, the centre would now lie halfway to
    // it.
    grown.Add(Vector3(1, 2, 3));
    EXPECT_EQ(grown.Centre(), Vector3(1, 2, 3));
}
