#include "robot/model/AnalysisBotCharacterModel.h"
#include "ai/EnemyFactory.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "presentation/speech/ISpeechAnimator.h"

namespace tarnwick
{

void AnalysisBotCharacterModel::Describe(TypeOf<AnalysisBotCharacterModel>& type)
{
    type.Base<CharacterModel>();
    type.Field("BodyKickProbeParent", &AnalysisBotCharacterModel::BodyKickProbeParent);
    type.Method("EnableBodyKickProbe", &AnalysisBotCharacterModel::EnableBodyKickProbe).ClipsMayCall();
}

void AnalysisBotCharacterModel::CreateKickProbes(float kickProbeScale)
{
    _bodyKickProbe = createKickProbe(EnemyFactory::Instance()->AnalysisBotBodyKickProbeTemplate, BodyKickProbeParent,
                                     kickProbeScale);
}

void AnalysisBotCharacterModel::SetBodyKickProbeEnabled(bool value)
{
    if (_bodyKickProbe)
        _bodyKickProbe->Self().SetActive(value);
}

void AnalysisBotCharacterModel::DisableAllKickProbes()
{
    CharacterModel::DisableAllKickProbes();
    SetBodyKickProbeEnabled(false);
}

Vector3 AnalysisBotCharacterModel::GetActiveKickProbePosition() const
{
    return _bodyKickProbe && _bodyKickProbe->Self().IsActive() ? _bodyKickProbe->Position()
                                                               : CharacterModel::GetActiveKickProbePosition();
}

void AnalysisBotCharacterModel::OnCharacterDied()
{
    if (ISpeechAnimator* face = Find<ISpeechAnimator>())
        face->SetEnabled(false);
}

} // namespace tarnwick
