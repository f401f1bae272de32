#pragma once
#include "engine/session/Command.h"

namespace tarnwick
{

class MoveCommandInput : public CommandData
{
public:
    static constexpr int TypeId = 86;

    Bool Left{this, "Left"};
    Bool Right{this, "Right"};
    Bool Up{this, "Up"};
    Bool Down{this, "Down"};
    Bool Jump{this, "Jump"};
    Float MouseX{this, "MouseX"};
    Float MouseY{this, "MouseY"};
};

class MoveCommandResult : public CommandData
{
public:
    static constexpr int TypeId = 87;

    Vector Position{this, "Position"};
    Vector Rotation{this, "Rotation"};
};

class MoveCommandLocalResult : public CommandData
{
public:
    static constexpr int TypeId = 88;

    Vector Position{this, "Position"};
    Vector Rotation{this, "Rotation"};
};

/// Moves the test ball. It is not used in the game.
class MoveCommand final : public CommandOf<MoveCommand, 1, MoveCommandInput, MoveCommandResult, MoveCommandLocalResult>
{
};

} // namespace tarnwick
