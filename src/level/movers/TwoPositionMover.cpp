#include "level/movers/TwoPositionMover.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "engine/world/RefValue.h"
#include "flow/GameModeManager.h"

namespace tarnwick
{

void TwoPositionMover::Describe(TypeOf<TwoPositionMover>& type)
{
    type.Field("EndPosIndicator", &TwoPositionMover::EndPosIndicator);
    type.Field("MoveToStartHash", &TwoPositionMover::MoveToStartHash);
    type.Field("MoveToEndHash", &TwoPositionMover::MoveToEndHash);
}

void TwoPositionMover::OnStarted()
{
    if (!_hasMoved)
        measure();
}

void TwoPositionMover::measure()
{
    _startPosition = Position();
    _endPosition = EndPosIndicator->Position();
}

void TwoPositionMover::setTo(const Vector3& position)
{
    _hasMoved = true;
    Find<TweenMover>()->StopAllTweens();
    Self().SetPosition(position);
}

void TwoPositionMover::MoveToStartPosition(Callback<> completeCallback)
{
    _hasMoved = true;
    Find<TweenMover>()->MoveTo(_startPosition, MoveToStartHash, std::move(completeCallback));
}

void TwoPositionMover::MoveToEndPosition(Callback<> completeCallback, const TweenHash* overrideHash)
{
    _hasMoved = true;
    Find<TweenMover>()->MoveTo(_endPosition, overrideHash ? *overrideHash : MoveToEndHash, std::move(completeCallback));
}

void WinLevelMoveTrigger::Describe(TypeOf<WinLevelMoveTrigger>& type)
{
    type.Field("HideInitially", &WinLevelMoveTrigger::HideInitially);
}

void WinLevelMoveTrigger::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelDefeated, this,
                                                     &WinLevelMoveTrigger::onLevelDefeated);
    if (HideInitially && !GameModeManager::IsInLevelEditorOrTakingScreenshots())
        Self().SetActive(false);
}

void WinLevelMoveTrigger::onLevelDefeated()
{
    Self().SetActive(true);
    Find<TwoPositionMover>()->MoveToEndPosition();
}

} // namespace tarnwick
