#pragma once
#include "engine/session/State.h"

namespace tarnwick
{

// These types are not used in the game, but their ids remain reserved.

class BodyPartState : public State
{
public:
    static constexpr int TypeId = 72;

    IntsProperty<1023> NewProperty{this, "NewProperty"};
};

/// A ball that is moved by MoveCommand.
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
