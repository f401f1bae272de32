#pragma once
#include "combat/weapons/BladeCutArea.h"

namespace tarnwick
{

/// The blade of a sword in a hand. Once it has struck a robot its swing leaves a trail.
class SwordHitArea : public BladeCutArea
{
public:
    static void Describe(TypeOf<SwordHitArea>& type) { type.Base<BladeCutArea>(); }
    void SetDamageActive(bool value) override;
    void OnPhysicsStep() override;

protected:
    void onPlaySoundForBodyPart(BaseBodyPart& bodyPart) override;
    void onStruckOpponent(Character& opponent) override;

private:
    bool _addToLineRenderer = false;
};

} // namespace tarnwick
