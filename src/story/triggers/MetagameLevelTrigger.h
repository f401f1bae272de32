#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "flow/records/MetagameProgress.h"

namespace tarnwick
{

/// Advances the story when somebody of the player's side has been in this zone. Works only in the story itself: a level
/// of another player does not affect it.
class MetagameLevelTrigger : public Component
{
public:
    MetagameProgress TargetProgress = MetagameProgress::P0_None;

    static void Describe(TypeOf<MetagameLevelTrigger>& type);

    void OnCreated() override;
    void OnStarted() override;
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
