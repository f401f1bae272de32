#include "ui/match/BattleRoyaleUI.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/TweenMover.h"
#include "core/localization/LocalizedTextField.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/session/Session.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/GameMode.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleResultScreen.h"
#include "ui/match/KillFeedUI.h"
#include "ui/match/MultiplayerPlayerList.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

namespace
{
bool isGameUIHidden() { return SettingsManager::Instance()->ShouldHideGameUI(); }

/// The number of remaining players would cover the title of the upgrade screen, which shows the next level beside it.
bool wantsHumansLeft(const BattleRoyaleUI& panel)
{
    return !isGameUIHidden() && !panel.LevelPreviewImageRoot->IsActiveSelf();
}
} // namespace

void BattleRoyaleUI::Describe(TypeOf<BattleRoyaleUI>& type)
{
    using T = BattleRoyaleUI;
    type.Base<GamePanel>();
    type.Field("WaitingRoomLabel", &T::WaitingRoomLabel);
    type.Field("TimeToStartLabel", &T::TimeToStartLabel);
    type.Field("HumansLeftAliveLabel", &T::HumansLeftAliveLabel);
    type.Field("HumansLeftUIRoot", &T::HumansLeftUIRoot);
    type.Field("HumansAliveMover", &T::HumansAliveMover);
    type.Field("HumansAliveUpHash", &T::HumansAliveUpHash);
    type.Field("HumanAliveDownHash", &T::HumanAliveDownHash);
    type.Field("HumansAliveScaledUpScale", &T::HumansAliveScaledUpScale);
    type.Field("LevelPreviewImageRoot", &T::LevelPreviewImageRoot);
    type.Field("LevelPreviewNameLabel", &T::LevelPreviewNameLabel);
    type.Field("LevelPreviewAuthorLabel", &T::LevelPreviewAuthorLabel);
    type.Field("LevelPreviewImage", &T::LevelPreviewImage);
    type.Field("CountdownAnimator", &T::CountdownAnimator);
    type.Field("ResultScreen", &T::ResultScreen);
}

// --- In and out ---

template <class Change>
void BattleRoyaleUI::eachListener(Change&& change)
{
    using T = BattleRoyaleUI;
    change(GlobalEvents::BattleRoyaleMatchProgressChanged, &T::refreshVisibility);
    change(GlobalEvents::BattleRoyaleTimeToGameStartUpdated, &T::refreshGameStartCountdownTimer);
    change(GlobalEvents::NumMultiplayerPlayersChanged, &T::refreshHumansLeftCount);
    change(GlobalEvents::LocalPlayerEliminatedFromBattleRoyaleMatch, &T::onLocalPlayerEliminated);
    change(GlobalEvents::UpgradeUIOpened, &T::onUpgradeUIOpened);
    change(GlobalEvents::UpgradeUIClosed, &T::onUpgradeUIClosed);
    change(GlobalEvents::CharacterAdded, &T::onCharacterCameOrWent);
    change(GlobalEvents::CharacterKilled, &T::onCharacterCameOrWent);
}

void BattleRoyaleUI::Show()
{
    Self().SetActive(true);
    const GameUIRoot& panels = *GameUIRoot::Instance();
    if (ResultScreen->IsVisible()) // from the last match, which also opened the list
        panels.MultiplayerPlayerList->Hide();
    ResultScreen->Hide();
    if (!panels.MultiplayerPlayerList->IsVisible())
        panels.KillFeedUI->Show();
    LevelPreviewImageRoot->SetActive(false);
    HumansLeftUIRoot->SetActive(wantsHumansLeft(*this));
    if (!std::exchange(_hasAddedEventListeners, true))
        eachListener([this](auto event, auto method)
                     { GlobalEventManager::Instance()->AddEventListener(event, this, method); });
    refreshVisibility();
}

void BattleRoyaleUI::Hide()
{
    GamePanel::Hide();
    if (std::exchange(_hasAddedEventListeners, false))
        eachListener([this](auto event, auto method)
                     { GlobalEventManager::Instance()->RemoveEventListener(event, this, method); });
}

bool BattleRoyaleUI::StepBack(const BackPress&)
{
    const bool isSpectator = GameModeManager::Is(GameMode::BattleRoyale) &&
                             MultiplayerSpectateManager::Instance()->IsInMultiplayerSpectatorMode();
    if (!isSpectator || IsResultScreenVisible())
        return false;
    ShowResultScreen();
    return true;
}

bool BattleRoyaleUI::IsResultScreenVisible() const { return ResultScreen->IsVisible(); }
void BattleRoyaleUI::ShowResultScreen() { ResultScreen->Show(true); }

// --- What it shows ---

void BattleRoyaleUI::refreshVisibility()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!match || !TheSession().IsClient())
        return;
    const bool waits = !isGameUIHidden() && match->IsProgressUpTo(GatheringGarbageBotsInRing);
    CountdownAnimator->Self().SetActive(waits);
    if (waits)
    {
        refreshGameStartCountdownTimer();
        WaitingRoomLabel->Find<LocalizedTextField>()->ChangeIDAndTryLocalize(
            match->IsProgress(InWaitingArea) ? "This is the practice area!!!" : "Starting Match!");
    }
    refreshHumansLeftCount();
    if (match->IsProgress(MatchSettled) && !isGameUIHidden())
    {
        ResultScreen->Show();
        GameUIRoot::Instance()->MultiplayerPlayerList->Show();
    }
}

void BattleRoyaleUI::refreshGameStartCountdownTimer()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    const int seconds = match ? match->GetSecondsToGameStart() : -1;
    const bool isShown = seconds >= 0 && !isGameUIHidden();
    TimeToStartLabel->Self().SetActive(isShown);
    if (!isShown)
        return;
    TimeToStartLabel->Text = std::to_string(seconds) + "s";
    if (seconds > 6 && _lastCountdownNumberDisplayed <= 6) // the countdown has started again
    {
        CountdownAnimator->SetBool("IsCountingDown", false);
        CountdownAnimator->Play("Quiet");
    }
    if (seconds >= 1 && seconds <= 6)
        CountdownAnimator->SetBool("IsCountingDown", true);
    if (seconds >= 1 && seconds <= 5 && seconds != _lastCountdownNumberDisplayed)
        CountdownAnimator->Play("CountDownTick");
    else if (seconds == 0 && _lastCountdownNumberDisplayed != 0)
        CountdownAnimator->Play("Outro");
    _lastCountdownNumberDisplayed = seconds;
}

void BattleRoyaleUI::refreshHumansLeftCount()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    const int left = match && match->IsProgressAtLeast(FightingStarted)
                         ? CharacterTracker::Instance()->GetNumPlayerCharactersAlive()
                         : MultiplayerPlayerInfoManager::Instance()->GetPlayerCount();
    if (left != std::exchange(_lastHumansAliveCount, left))
        HumansAliveMover->ScaleTo(HumansAliveScaledUpScale, HumansAliveUpHash,
                                  {*this, [this] {
                                       HumansAliveMover->ScaleTo({1, 1, 1}, HumanAliveDownHash);
                                   }});
    HumansLeftAliveLabel->Text = std::to_string(left);
}

void BattleRoyaleUI::onLocalPlayerEliminated()
{
    GameUIRoot& panels = *GameUIRoot::Instance();
    panels.SetPlayerHUDVisible(false);
    ResultScreen->Show();
    panels.MultiplayerPlayerList->Show();
}

void BattleRoyaleUI::OnFrame()
{
    // Players can hide and show the HUD during a match.
    if (const bool isWanted = wantsHumansLeft(*this); isWanted != HumansLeftUIRoot->IsActiveSelf())
    {
        HumansLeftUIRoot->SetActive(isWanted);
        refreshVisibility();
    }
    MobileCtrLib* thumbs = MobileCtrLib::Instance();
    const bool isPressed = (thumbs && std::exchange(thumbs->isPlayerList, false)) ||
                           InputManager::Instance()->GetButtonDown("Player List");
    if (isPressed && !GameUIRoot::IsUpgradeOrEscapeMenuEnabled() && TheSession().IsClient())
        GameUIRoot::Instance()->MultiplayerPlayerList->ToggleVisibility();
}

// --- The level that waits while the player chooses upgrades ---

void BattleRoyaleUI::onUpgradeUIOpened()
{
    const LevelManager& levels = *LevelManager::Instance();
    LevelPreviewImage->Sprite = nullptr;
    if (levels.IsCurrentLevelPlayfabHosted())
        PlayfabLevelDownloadManager::Instance()->TryDownloadLevelThumbnail(
            levels.GetLastSpawnedLevelID(),
            Callback<std::shared_ptr<Texture>>(*this,
                                               [this](const std::shared_ptr<Texture>& picture)
                                               {
                                                   if (Self().IsActive())
                                                       LevelPreviewImage->Sprite = Sprite::Of(picture, {0, 0});
                                               }),
            {});
    else
        LevelPreviewImage->Sprite = levels.GetPreviewSpriteForCurrentLevel();
    const std::string& author = levels.GetCurrentLevelAuthorName();
    LevelPreviewAuthorLabel->Text = author.empty() ? "" : Translated("by") + " " + author;
    LevelPreviewNameLabel->Text = levels.GetCurrentLevelTitle();
    LevelPreviewImageRoot->SetActive(true);
    HumansLeftUIRoot->SetActive(wantsHumansLeft(*this));
}

void BattleRoyaleUI::onUpgradeUIClosed()
{
    LevelPreviewImageRoot->SetActive(false);
    HumansLeftUIRoot->SetActive(wantsHumansLeft(*this));
}

} // namespace tarnwick
