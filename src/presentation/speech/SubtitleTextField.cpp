#include "presentation/speech/SubtitleTextField.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Tween.h"
#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Cover.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/CoopUpgradeTimerUI.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/match/PlayerStatusPanel1v1.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

namespace
{
constexpr Event<> EventsThatClear[] = {GlobalEvents::SpeechSequenceFinished, GlobalEvents::SpeechSentenceCancelled};
constexpr Event<> EventsOfLanguage[] = {GlobalEvents::UILanguageChanged, GlobalEvents::GameInitializtionCompleted};

bool areButtonsShown()
{
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    return thumbs && thumbs->AreButtonsShown();
}

/// True while the upgrade tree is open and no menu covers it.
bool isTreeInFront()
{
    const UpgradeUI& tree = *GameUIRoot::Instance()->UpgradeUI;
    return tree.IsVisible() && !Cover::Covers(tree.Self());
}
} // namespace

void SubtitleTextField::Describe(TypeOf<SubtitleTextField>& type)
{
    type.Field("TextField", &SubtitleTextField::TextField);
    type.Field("OffsetYForMultiplayerStats", &SubtitleTextField::OffsetYForMultiplayerStats);
    type.Field("OffsetYForBattleRoyaleMenus", &SubtitleTextField::OffsetYForBattleRoyaleMenus);
    type.Field("RoomOfButtons", &SubtitleTextField::RoomOfButtons);
    type.Field("PlaceBelowTree", &SubtitleTextField::PlaceBelowTree);
    type.Field("SizeBelowTree", &SubtitleTextField::SizeBelowTree);
}

void SubtitleTextField::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::SpeechSentenceStarted, this, &SubtitleTextField::showSentence);
    for (Event<> name : EventsThatClear)
        events.AddEventListener(name, this, &SubtitleTextField::clear);
    for (Event<> name : EventsOfLanguage)
        events.AddEventListener(name, this, &SubtitleTextField::refreshFont);
    clear();
    refreshFont();
    _startPosition = Find<Rectangle>()->AnchoredPosition();
    _startSize = Find<Rectangle>()->Size();
}

void SubtitleTextField::refreshFont()
{
    const LocalizationManager& languages = *LocalizationManager::Instance();
    if (!languages.IsInitialized())
        return;
    if (_originalFontSize < 0)
    {
        _originalFontSize = TextField->Size;
        _originalOutline = TextField->Outline;
    }
    TextField->Font = languages.GetCurrentSubtitlesFont();
    TextField->Size = std::rint(_originalFontSize * languages.GetOveerideUIFontScaleForCurrentLanguage());
    const float outline = languages.GetOutlineMultiplier();
    TextField->Outline = _originalOutline * (outline > 0 ? outline : 1);
}

void SubtitleTextField::showSentence()
{
    if (!SettingsManager::Instance()->ShouldShowSubtitles())
        return;
    takePlace();
    const SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    const SpeechSentence* sentence = speech.GetCurrentSentence();
    if (!sentence)
        return;
    TextField->Text = Trim(sentence->SpeechText).empty() ? "!!!NOT_LOCALIZED!!!" : sentence->SpeechText;
    TextField->Tint = speech.GetSubtitleColorForSpeaker(sentence->SpeakerName);
    Self().SetLocalScale({0.5f, 0.5f, 0.5f});
    Tween::Scale(Self(), {1, 1, 1}, {.Ease = Ease::OutBack, .Time = 0.5f, .IgnoresTimeScale = true});
}

void SubtitleTextField::OnFrame()
{
    if (!SettingsManager::Instance()->ShouldShowSubtitles())
        clear();
    const float height = Find<Rectangle>()->AnchoredPosition().Y;
    if (areButtonsShown() != _isBetweenButtons || isTreeInFront() != _isBelowTree ||
        (!_isBelowTree && height != _startPosition.Y + verticalOffset()))
        takePlace();
}

void SubtitleTextField::takePlace()
{
    Rectangle& line = *Find<Rectangle>();
    _isBetweenButtons = areButtonsShown();
    _isBelowTree = isTreeInFront();
    Find<CanvasGroup>()->OnTop = _isBelowTree; // the panel with the tree darkens everything behind it
    TextField->LargestSize = _isBelowTree ? TextField->Size : 0;
    if (_isBelowTree)
    {
        line.SetSize(SizeBelowTree);
        line.SetAnchoredPosition(PlaceBelowTree);
        return;
    }
    const auto [left, right] = _isBetweenButtons ? RoomOfButtons : Vector2();
    line.SetSize({std::min(_startSize.X, line.OnCanvas()->Width() - left - right), _startSize.Y});
    line.SetAnchoredPosition(_startPosition + Vector2((left - right) / 2, verticalOffset()));
}

float SubtitleTextField::verticalOffset() const
{
    const GameUIRoot& panels = *GameUIRoot::Instance();
    if (panels.Multiplayer1v1UI->PlayerStatsPanel->Self().IsActive())
        return OffsetYForMultiplayerStats;
    const Ref<Label>& waitingRoom = panels.BattleRoyaleUI->WaitingRoomLabel;
    if ((waitingRoom && waitingRoom->IsActiveAndEnabled()) || panels.CurrentlySpectatingUI->Self().IsActive() ||
        panels.CoopUpgradeTimerUI->Self().IsActive())
        return OffsetYForBattleRoyaleMenus;
    return 0;
}

} // namespace tarnwick
