#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "flow/records/MetagameProgress.h"

namespace tarnwick
{

/// The story has come so far once somebody of the player's side has been in this zone. Only the story itself is moved
/// on: a level of another player leaves it where it is.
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
