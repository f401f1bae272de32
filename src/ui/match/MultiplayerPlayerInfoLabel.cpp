#include "ui/match/MultiplayerPlayerInfoLabel.h"
#include "core/input/TweenMover.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "ui/widgets/UIColorSwapper.h"

namespace tarnwick
{

void MultiplayerPlayerInfoLabel::Describe(TypeOf<MultiplayerPlayerInfoLabel>& type)
{
    using T = MultiplayerPlayerInfoLabel;
    type.Field("ColorSwappers", &T::ColorSwappers);
    type.Field("PlayerNameLabel", &T::PlayerNameLabel);
    type.Field("KillsLabel", &T::KillsLabel);
    type.Field("PingLabel", &T::PingLabel);
    type.Field("SpectatingIndicator", &T::SpectatingIndicator);
    type.Field("KillsMover", &T::KillsMover);
    type.Field("KillCounterBigScale", &T::KillCounterBigScale);
    type.Field("KillFlashUpHash", &T::KillFlashUpHash);
    type.Field("KillFlashDownHash", &T::KillFlashDownHash);
    type.Field("Mover", &T::Mover);
    type.Field("LabelMoveHash", &T::LabelMoveHash);
}

void MultiplayerPlayerInfoLabel::Initialize(MultiplayerPlayerInfoState& playerState)
{
    _frame = Find<Rectangle>();
    _playerInfoState = playerState;
    RefreshVisuals(true);
}

void MultiplayerPlayerInfoLabel::RefreshVisuals(bool isInitialRefresh)
{
    if (!_playerInfoState || _playerInfoState->IsDetached())
        return;
    PlayerNameLabel->Text.clear();
    _playerInfoState->GetOrPrepareSafeDisplayName(
        Callback<const std::string&>(*this, [this](const std::string& name) { PlayerNameLabel->Text = name; }));
    const PlayerInfoState& record = *_playerInfoState->State();
    PingLabel->Text = std::to_string(record.Ping.Get());
    _isPlayerStillInMatch = MultiplayerMatchManager::Instance()->IsPlayerStillInMatch(record);
    const std::string watched = MultiplayerSpectateManager::Instance()->GetCurrentlySpectatingCharacter();
    SpectatingIndicator->SetActive(!watched.empty() && watched == record.PlayFabID.Get());
    for (UIColorSwapper* swapper : ColorSwappers)
        swapper->SetColorIndex(_isPlayerStillInMatch ? 0 : 1);
    refreshKills(isInitialRefresh);
}

void MultiplayerPlayerInfoLabel::refreshKills(bool isInitialRefresh)
{
    const int kills = GetKills();
    const int before = std::exchange(_lastKillCountDisplayed, kills);
    const bool isShown = !GameModeManager::IsCoop();
    KillsLabel->Self().SetActive(isShown);
    if (!isShown)
        return;
    KillsLabel->Text = std::to_string(kills);
    if (isInitialRefresh || kills == before)
        return;
    KillsMover->ScaleTo(Vector3::One() * KillCounterBigScale, KillFlashUpHash,
                        Callback<>(*this, [this] { KillsMover->ScaleTo(Vector3::One(), KillFlashDownHash); }));
}

std::string MultiplayerPlayerInfoLabel::GetPlayFabID() const
{
    return _playerInfoState && !_playerInfoState->IsDetached() ? _playerInfoState->State()->PlayFabID.Get()
                                                               : std::string();
}

int MultiplayerPlayerInfoLabel::GetKills() const
{
    return _playerInfoState && !_playerInfoState->IsDetached() ? _playerInfoState->State()->Kills.Get() : 0;
}

int MultiplayerPlayerInfoLabel::CompareByAliveKillsAndName(const MultiplayerPlayerInfoLabel& label1,
                                                           const MultiplayerPlayerInfoLabel& label2)
{
    if (label1.IsPlayerInMatch() != label2.IsPlayerInMatch())
        return label1.IsPlayerInMatch() ? -1 : 1;
    if (label1.GetKills() != label2.GetKills())
        return label1.GetKills() > label2.GetKills() ? -1 : 1;
    return CompareNames(label1.PlayerNameLabel->Text, label2.PlayerNameLabel->Text);
}

float MultiplayerPlayerInfoLabel::GetKillFeedXOffset() const
{
    return PlayerNameLabel->Find<Rectangle>()->AnchoredPosition().X - PlayerNameLabel->TextArea().Width;
}

void MultiplayerPlayerInfoLabel::SnapToTargetPosition(Vector2 targetPosition)
{
    _frame->SetAnchoredPosition(targetPosition);
}

void MultiplayerPlayerInfoLabel::TweenToTargetPosition(Vector2 targetPosition)
{
    Mover->AnchoredPositionTo(targetPosition, LabelMoveHash);
}

} // namespace tarnwick
