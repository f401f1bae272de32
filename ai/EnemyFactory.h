#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Makes every enemy, and has the templates of what robots of all kinds carry.
class EnemyFactory : public Singleton<EnemyFactory>
{
public:
    /// The volumes that limbs kick with.
    Ref<Object> KickTriggerProbeTemplate, ShieldKickTriggerProbeTemplate, TailKickTriggerProbeTemplate,
        AnalysisBotBodyKickProbeTemplate;
    /// A hit volume for feet that break what they land on.
    Ref<Object> ShatterFootProbeTemplate;
    /// Clears a way for the player through what lies about.
    Ref<Object> GarbagePusher;

    static void Describe(TypeOf<EnemyFactory>& type)
    {
        type.Field("KickTriggerProbeTemplate", &EnemyFactory::KickTriggerProbeTemplate);
        type.Field("ShieldKickTriggerProbeTemplate", &EnemyFactory::ShieldKickTriggerProbeTemplate);
        type.Field("TailKickTriggerProbeTemplate", &EnemyFactory::TailKickTriggerProbeTemplate);
        type.Field("AnalysisBotBodyKickProbeTemplate", &EnemyFactory::AnalysisBotBodyKickProbeTemplate);
        type.Field("ShatterFootProbeTemplate", &EnemyFactory::ShatterFootProbeTemplate);
        type.Field("GarbagePusher", &EnemyFactory::GarbagePusher);
    }
};

} // namespace tarnwick
