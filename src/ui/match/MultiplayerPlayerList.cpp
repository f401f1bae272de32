#include "ui/match/MultiplayerPlayerList.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "net/schema/ArmourEvents.h"
#include "ui/GameUIRoot.h"
#include "ui/match/KillFeedUI.h"
#include "ui/match/MultiplayerPlayerInfoLabel.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

namespace
{
constexpr Event<> eventsOfPlayerList[] = {GlobalEvents::MultiplayerKillsChanged,
                                          GlobalEvents::NumMultiplayerPlayersChanged, GlobalEvents::SpectateModePaused};
constexpr Event<PlayerInfoState*> recordEventsOfPlayerList[] = {GlobalEvents::MultiplayerPlayerInfoStateAttached,
                                                                GlobalEvents::MultiplayerPlayerInfoStateDetached};
} // namespace

void MultiplayerPlayerList::Describe(TypeOf<MultiplayerPlayerList>& type)
{
    using T = MultiplayerPlayerList;
    type.Field("Spacing", &T::Spacing);
    type.Field("LeastSpacing", &T::LeastSpacing);
    type.Field("PaddingBottom", &T::PaddingBottom);
    type.Field("PlaceBesideButtons", &T::PlaceBesideButtons);
    type.Field("KeepsBelow", &T::KeepsBelow);
    type.Field("KeepsRightOf", &T::KeepsRightOf);
    type.Field("KeepsAbove", &T::KeepsAbove);
    type.Field("PlayerInfoLabelTemplate", &T::PlayerInfoLabelTemplate);
    type.Field("KillLabel", &T::KillLabel);
    type.Field("LabelAnchor", &T::LabelAnchor);
    type.Method("ToggleVisibility", &T::ToggleVisibility);
}

// --- Showing ---

void MultiplayerPlayerList::Show()
{
    GameUIRoot::Instance()->KillFeedUI->Hide();
    Self().SetActive(true);
    listen();
    _hasDoneShowRefresh = false;
    refresh();
    _hasDoneShowRefresh = true;
}

void MultiplayerPlayerList::Hide()
{
    if (GameModeManager::IsMultiplayer())
        GameUIRoot::Instance()->KillFeedUI->Show();
    GamePanel::Hide();
    stopListening();
}

void MultiplayerPlayerList::OnCreated() { _place = Find<Rectangle>()->AnchoredPosition(); }

void MultiplayerPlayerList::OnFrame()
{
    if (takePlace() != _spacing)
        arrange();
}

void MultiplayerPlayerList::ToggleVisibility() { IsVisible() ? Hide() : Show(); }

void MultiplayerPlayerList::listen()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::MultiplayerKillEventReceived, this, &MultiplayerPlayerList::onKillReceived);
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &MultiplayerPlayerList::onCharacterKilled);
    events.AddEventListener(GlobalEvents::CurrentlySpectatingPlayerChanged, this,
                            &MultiplayerPlayerList::onSpectatedChanged);
    for (Event<> event : eventsOfPlayerList)
        events.AddEventListener(event, this, &MultiplayerPlayerList::refresh);
    for (Event<PlayerInfoState*> event : recordEventsOfPlayerList)
        events.AddEventListener(event, this, &MultiplayerPlayerList::onRecordChanged);
}

void MultiplayerPlayerList::stopListening()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!std::exchange(_hasAddedEventListeners, false) || !events)
        return;
    events->RemoveEventListener(GlobalEvents::MultiplayerKillEventReceived, this,
                                &MultiplayerPlayerList::onKillReceived);
    events->RemoveEventListener(GlobalEvents::CharacterKilled, this, &MultiplayerPlayerList::onCharacterKilled);
    events->RemoveEventListener(GlobalEvents::CurrentlySpectatingPlayerChanged, this,
                                &MultiplayerPlayerList::onSpectatedChanged);
    for (Event<> event : eventsOfPlayerList)
        events->RemoveEventListener(event, this, &MultiplayerPlayerList::refresh);
    for (Event<PlayerInfoState*> event : recordEventsOfPlayerList)
        events->RemoveEventListener(event, this, &MultiplayerPlayerList::onRecordChanged);
}

void MultiplayerPlayerList::onKillReceived(MultiplayerKillEvent* killEvent)
{
    if (const int row = indexOf(killEvent->VictimPlayFabID); row >= 0)
        GameUIRoot::Instance()->KillFeedUI->CreateKillFeedItemForPlayerInfoLabel(*_labelList[static_cast<size_t>(row)],
                                                                                 *killEvent);
    refresh();
}

// --- Rows ---

void MultiplayerPlayerList::refresh()
{
    KillLabel->Self().SetActive(!GameModeManager::IsCoop());
    std::vector<const MultiplayerPlayerInfoLabel*> present;
    for (MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        if (player && !player->IsDetached() && player->ShouldBeVisibleToPlayers())
            present.push_back(&rowOf(*player));
    std::erase_if(_labelList,
                  [&](const Ref<MultiplayerPlayerInfoLabel>& label)
                  {
                      if (label && std::ranges::count(present, label.Get()) > 0)
                          return false;
                      if (label)
                          label->Self().Destroy();
                      return true;
                  });
    arrange();
}

MultiplayerPlayerInfoLabel& MultiplayerPlayerList::rowOf(MultiplayerPlayerInfoState& player)
{
    if (const int row = indexOf(player.State()->PlayFabID); row >= 0)
    {
        MultiplayerPlayerInfoLabel& label = *_labelList[static_cast<size_t>(row)];
        label.RefreshVisuals(false);
        return label;
    }
    MultiplayerPlayerInfoLabel& label = *App::Current()
                                             .World.Instantiate(*PlayerInfoLabelTemplate, Placement(Self()))
                                             .Find<MultiplayerPlayerInfoLabel>();
    _labelList.emplace_back(label);
    label.Initialize(player);
    return label;
}

void MultiplayerPlayerList::arrange()
{
    std::ranges::stable_sort(_labelList,
                             [](const Ref<MultiplayerPlayerInfoLabel>& a, const Ref<MultiplayerPlayerInfoLabel>& b)
                             { return MultiplayerPlayerInfoLabel::CompareByAliveKillsAndName(*a, *b) < 0; });
    const Vector2 first = LabelAnchor->AnchoredPosition();
    _spacing = takePlace();
    float below = 0;
    for (MultiplayerPlayerInfoLabel* label : _labelList)
    {
        const Vector2 place(first.X, first.Y - below);
        _hasDoneShowRefresh ? label->TweenToTargetPosition(place) : label->SnapToTargetPosition(place);
        below += _spacing;
    }
    Find<Rectangle>()->SetHeight(PaddingBottom - first.Y + below);
}

float MultiplayerPlayerList::takePlace()
{
    constexpr float gap = 6;
    Rectangle& frame = *Find<Rectangle>();
    const auto [width, height] = frame.OnCanvas()->Size();
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    const bool isBesideButtons = thumbs && thumbs->AreButtonsShown();
    Vector2 place = isBesideButtons ? PlaceBesideButtons : _place;
    for (const Rectangle* told : KeepsBelow)
        if (told->Self().IsActive())
            place.Y = std::min(place.Y, told->Position().Y + told->Area().Y - height - gap);
    if (isBesideButtons && KeepsRightOf && KeepsRightOf->Self().IsActive())
    {
        const float end = KeepsRightOf->Position().X + KeepsRightOf->Area().X + KeepsRightOf->Width();
        place.X = std::max(place.X, end + gap + frame.Width() - width);
    }
    frame.SetAnchoredPosition(place);
    const float end = KeepsAbove ? KeepsAbove->Position().Y + KeepsAbove->Area().Y + KeepsAbove->Height() : 0;
    const float room = height + place.Y + LabelAnchor->AnchoredPosition().Y - PaddingBottom - gap - end;
    return std::clamp(room / static_cast<float>(std::max<size_t>(_labelList.size(), 1)), LeastSpacing, Spacing);
}

int MultiplayerPlayerList::indexOf(const std::string& playFabID) const
{
    for (size_t i = 0; i < _labelList.size(); ++i)
        if (!playFabID.empty() && _labelList[i] && _labelList[i]->GetPlayFabID() == playFabID)
            return static_cast<int>(i);
    return -1;
}

// --- For spectators ---

int MultiplayerPlayerList::GetNumAlivePlayers() const
{
    const auto out = std::ranges::find_if(_labelList, [](const Ref<MultiplayerPlayerInfoLabel>& label)
                                          { return !label->IsPlayerInMatch(); });
    return static_cast<int>(out - _labelList.begin());
}

std::string MultiplayerPlayerList::GetPlayerAt(int index) const
{
    if (index < 0 || index >= std::ssize(_labelList))
        return {};
    const MultiplayerPlayerInfoLabel& label = *_labelList[static_cast<size_t>(index)];
    return label.IsPlayerInMatch() ? label.GetPlayFabID() : std::string();
}

std::string MultiplayerPlayerList::GetNextAlivePlayer(const std::string& currentlySpectatingID) const
{
    const int row = indexOf(currentlySpectatingID);
    if (row < 0)
        return {};
    const std::string next = GetPlayerAt(row + 1);
    return next.empty() ? GetTopAlivePlayer() : next;
}

std::string MultiplayerPlayerList::GetPreviousAlivePlayer(const std::string& currentlySpectatingID) const
{
    const int row = indexOf(currentlySpectatingID);
    if (row < 0)
        return {};
    return row == 0 ? GetBottomAlivePlayer() : GetPlayerAt(row - 1);
}

} // namespace tarnwick
