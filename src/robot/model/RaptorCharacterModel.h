#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// The model of a raptor, which kicks with its tail.
class RaptorCharacterModel : public CharacterModel
{
public:
    Ref<Object> TailKickProbeParent;

    static void Describe(TypeOf<RaptorCharacterModel>& type);

    void CreateKickProbes(float kickProbeScale) override;
    void SetTailkickProbeEnabled(bool value);
    void DisableAllKickProbes() override;
    Vector3 GetActiveKickProbePosition() const override;

private:
    Ref<KickTriggerProbe> _tailKickProbe;
};

} // namespace tarnwick
