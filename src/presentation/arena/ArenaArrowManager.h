#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Lights up the arrows that show players where to go next: into the arena, back to the lift, or to the upgrades.
class ArenaArrowManager : public Singleton<ArenaArrowManager>
{
public:
    using Group = std::vector<Ref<Object>>;
    Group TopGotoArenaArrows, TopGotoElevatorArrows, UpgradeRoomGoToArenaArrows, UpgradeRoomGoToUpgradeArrows;
    /// Shown and hidden by cutscenes.
    Ref<Object> GarbageEscapeArrows;

    static void Describe(TypeOf<ArenaArrowManager>& type);

    void RefreshArrowVisibility();
    static void SetVisible(const Group& targets, bool visible);

    void OnStarted() override;
};

} // namespace tarnwick
