#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

// Types that no part of the game relies on. Their ids stay theirs.

class BodyPartState : public State
{
public:
    static constexpr int TypeId = 72;

    IntsProperty<1023> NewProperty{this, "NewProperty"};
};

/// A ball that moves by MoveCommand.
class TestBallState : public State
{
public:
    static constexpr int TypeId = 83;

    Place Transform{this, "Transform", Sent().WithRotation().Smooth(10)};
};

class BodyPartOnFire : public SchemaObject
{
public:
    static constexpr int TypeId = 85;

    IntsProperty<100> VoxelsOnFire{this, "VoxelsOnFire"};
    Int MaxIndex{this, "MaxIndex"};
};

} // namespace tarnwick
