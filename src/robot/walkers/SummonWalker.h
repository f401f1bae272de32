#pragma once
#include "robot/character/Character.h"

namespace tarnwick
{

/// A heavy body on stiff legs. It is kept upright for a second. Then it can tip over and roll like any other object.
class SummonWalker : public Character
{
public:
    /// Returns the position of its lamp, the only part that can kill it.
    Vector3 GetPositionForAIToAimAt(bool isRangedAttack) const override;

    void Attached() override;
    void OnStarted() override;
};

} // namespace tarnwick
