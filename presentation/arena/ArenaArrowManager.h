#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Lights the arrows that show the player where to go next: into the arena, back to the lift, or to the upgrades.
class ArenaArrowManager : public Singleton<ArenaArrowManager>
{
public:
    using Group = std::vector<Ref<Object>>;
    Group TopGotoArenaArrows, TopGotoElevatorArrows, UpgradeRoomGoToArenaArrows, UpgradeRoomGoToUpgradeArrows;
    /// Cutscenes show and hide these.
    Ref<Object> GarbageEscapeArrows;

    static void Describe(TypeOf<ArenaArrowManager>& type);

    void RefreshArrowVisibility();
    static void SetVisible(const Group& targets, bool visible);

    void OnStarted() override;
};

} // namespace tarnwick
