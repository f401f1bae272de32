#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "core/foundation/TimeManager.h"
#include "flow/GameModeManager.h"
#include "level/hazards/AutomatedLaserTrigger.h"
#include "modes/BattleRoyaleManager.h"

namespace tarnwick
{

void BattleRoyaleFinalZoneSpawner::Describe(TypeOf<BattleRoyaleFinalZoneSpawner>& type)
{
    using T = BattleRoyaleFinalZoneSpawner;
    type.Field("TotalTimeToClose", &T::TotalTimeToClose).IncludeInLevelEditor({.MinValue = 5, .MaxValue = 300});
    type.Field("BorderStartScaleX", &T::BorderStartScaleX).IncludeInLevelEditor({.MinValue = 1, .MaxValue = 30});
    type.Field("BorderStartScaleZ", &T::BorderStartScaleZ).IncludeInLevelEditor({.MinValue = 1, .MaxValue = 30});
    type.Field("BorderBoxPreview", &T::BorderBoxPreview);
}

void BattleRoyaleFinalZoneSpawner::OnStarted()
{
    if (!GameModeManager::IsInLevelEditorOrTakingScreenshots())
        for (Object* mark : Self().Children())
            mark->SetActive(false);
}

void BattleRoyaleFinalZoneSpawner::OnFrame()
{
    if (GameModeManager::IsInLevelEditor() && BorderBoxPreview)
        BorderBoxPreview->SetLocalScale({BorderStartScaleX, 1, BorderStartScaleZ});
}

void BattleRoyaleFinalZone::Describe(TypeOf<BattleRoyaleFinalZone>& type)
{
    type.Field("BorderScaleRoot", &BattleRoyaleFinalZone::BorderScaleRoot);
}

void BattleRoyaleFinalZone::Initialize(const BattleRoyaleFinalZoneSpawner& spawner)
{
    BattleRoyaleFinalZoneState& state = *State();
    state.BorderStartScaleX = spawner.BorderStartScaleX;
    state.BorderStartScaleZ = spawner.BorderStartScaleZ;
    state.TotalTimeToClose = spawner.TotalTimeToClose;
    state.ClosingStartTime = TimeManager::GetTavrinServerTime();
    state.LocalScale = spawner.Self().LocalScale();
    Self().SetLocalScale(spawner.Self().LocalScale());
}

void BattleRoyaleFinalZone::Attached()
{
    State()->Transform.Bind(&Self());
    State()->LocalScale.AddCallback(this, &BattleRoyaleFinalZone::onLocalScaleChanged);
}

void BattleRoyaleFinalZone::onLocalScaleChanged() { Self().SetLocalScale(State()->LocalScale); }

void BattleRoyaleFinalZone::HoldFire()
{
    for (AutomatedLaserTrigger* outside : BorderScaleRoot->AllBelow<AutomatedLaserTrigger>())
        outside->Self().SetActive(false);
}

void BattleRoyaleFinalZone::OnPhysicsStep()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (_hasClosed || IsDetached() || State()->ClosingStartTime <= 1 || State()->TotalTimeToClose <= 0 ||
        (match && match->IsProgressAtLeast(BattleRoyaleMatchProgress::MatchSettled)))
        return;
    const float closed = (TimeManager::GetTavrinServerTime() - State()->ClosingStartTime) / State()->TotalTimeToClose;
    _hasClosed = closed >= 1;
    const float left = _hasClosed ? 0 : 1 - closed;
    BorderScaleRoot->SetLocalScale(
        {1 + left * (State()->BorderStartScaleX - 1), 1, 1 + left * (State()->BorderStartScaleZ - 1)});
}

} // namespace tarnwick
