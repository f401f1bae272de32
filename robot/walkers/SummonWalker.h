#pragma once
#include "robot/character/Character.h"

namespace tarnwick
{

/// A heavy body on stiff legs. It stands still for a second; then it tips over and rolls like anything else.
class SummonWalker : public Character
{
public:
    /// Its lamp; nothing else ends it.
    Vector3 GetPositionForAIToAimAt(bool isRangedAttack) const override;

    void Attached() override;
    void OnStarted() override;
};

} // namespace tarnwick
