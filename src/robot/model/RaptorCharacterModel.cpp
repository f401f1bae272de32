#include "robot/model/RaptorCharacterModel.h"
#include "ai/EnemyFactory.h"
#include "combat/weapons/KickTriggerProbe.h"

namespace tarnwick
{

void RaptorCharacterModel::Describe(TypeOf<RaptorCharacterModel>& type)
{
    type.Base<CharacterModel>();
    type.Field("TailKickProbeParent", &RaptorCharacterModel::TailKickProbeParent);
}

void RaptorCharacterModel::CreateKickProbes(float kickProbeScale)
{
    _tailKickProbe =
        createKickProbe(EnemyFactory::Instance()->TailKickTriggerProbeTemplate, TailKickProbeParent, kickProbeScale);
}

void RaptorCharacterModel::SetTailkickProbeEnabled(bool value)
{
    if (_tailKickProbe)
        _tailKickProbe->Self().SetActive(value);
}

void RaptorCharacterModel::DisableAllKickProbes()
{
    CharacterModel::DisableAllKickProbes();
    SetTailkickProbeEnabled(false);
}

Vector3 RaptorCharacterModel::GetActiveKickProbePosition() const
{
    return _tailKickProbe && _tailKickProbe->Self().IsActive() ? _tailKickProbe->Position()
                                                               : CharacterModel::GetActiveKickProbePosition();
}

} // namespace tarnwick
