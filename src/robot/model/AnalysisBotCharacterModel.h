#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// The model of an analysis bot, which kicks with its whole body.
class AnalysisBotCharacterModel : public CharacterModel
{
public:
    Ref<Object> BodyKickProbeParent;

    static void Describe(TypeOf<AnalysisBotCharacterModel>& type);

    void CreateKickProbes(float kickProbeScale) override;
    void SetBodyKickProbeEnabled(bool value);
    void EnableBodyKickProbe() { SetBodyKickProbeEnabled(true); }
    void DisableAllKickProbes() override;
    Vector3 GetActiveKickProbePosition() const override;
    void OnCharacterDied() override;

private:
    Ref<KickTriggerProbe> _bodyKickProbe;
};

} // namespace tarnwick
