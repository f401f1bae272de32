#include "ui/match/PlayerStatusPanel1v1.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/GameFlow1v1Manager.h"
#include "ui/GameUIRoot.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
/// Empty unless there are exactly two.
std::vector<MultiplayerPlayerInfoState*> bothDuellists()
{
    std::vector<MultiplayerPlayerInfoState*> players =
        MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates();
    std::erase_if(players, [](const MultiplayerPlayerInfoState* player)
                  { return player->IsDetached() || player->State()->DisconnectedBeforeMatchStarted; });
    if (players.size() != 2)
        return {};
    std::ranges::stable_sort(players, [](const MultiplayerPlayerInfoState* a, const MultiplayerPlayerInfoState* b)
                             { return MultiplayerPlayerInfoState::CompareByTeamIndex(*a, *b) < 0; });
    return players;
}
} // namespace

void PlayerStatusPanel1v1::Describe(TypeOf<PlayerStatusPanel1v1>& type)
{
    using T = PlayerStatusPanel1v1;
    type.Field("PlayerNamelabel1", &T::PlayerNamelabel1);
    type.Field("PlayerNamelabel2", &T::PlayerNamelabel2);
    type.Field("PlayerPing1", &T::PlayerPing1);
    type.Field("PlayerPing2", &T::PlayerPing2);
    type.Field("PingUnder100", &T::PingUnder100);
    type.Field("PingUnder1000", &T::PingUnder1000);
    type.Field("PingOver1000", &T::PingOver1000);
    type.Field("CloneIconHolder1", &T::CloneIconHolder1);
    type.Field("CloneIconHolder2", &T::CloneIconHolder2);
    type.Field("CloneIconTemplate", &T::CloneIconTemplate);
    type.Field("ShatteredCloneTemplates", &T::ShatteredCloneTemplates);
    type.Field("WaitBeforeShatterClone", &T::WaitBeforeShatterClone).AtLeast(0);
    type.Field("TimeToStayVisibleOnCloneRefresh", &T::TimeToStayVisibleOnCloneRefresh).AtLeast(0);
    type.Field("InitialShowTime", &T::InitialShowTime).AtLeast(0);
    type.Field("HiddenPositionOffset", &T::HiddenPositionOffset);
    type.Field("ShowMoveHash", &T::ShowMoveHash);
}

void PlayerStatusPanel1v1::OnCreated()
{
    _visiblePosition = Find<Rectangle>()->AnchoredPosition();
    PlayerPing1->Text.clear();
    PlayerPing2->Text.clear();
}

// --- When it is there ---

void PlayerStatusPanel1v1::RefreshShouldBeVisible()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    const auto isAt = [&](MatchProgress1v1 progress) { return duel && duel->IsProgress(progress); };
    const bool isLosingClone = _timeBeforeHidePanel > 0 || _timeOfClone1Refresh > 0 || _timeOfClone2Refresh > 0;
    const bool isAskedFor = App::Current().Get<Input>().Player().IsHeld(PlayerListAction) &&
                            (isAt(MatchProgress1v1::Fighting) || isAt(MatchProgress1v1::MatchSettled)) &&
                            !GameUIRoot::IsUpgradeOrEscapeMenuEnabled();
    SetVisible(isAt(MatchProgress1v1::SelectingUpgrades) || isLosingClone || isAskedFor);
}

void PlayerStatusPanel1v1::SetVisible(bool visible)
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (visible && TheSession().IsClient() && !std::exchange(_hasAddedEventListeners, true))
    {
        events.AddEventListener(GlobalEvents::MultiplayerClonesUpdated, this, &PlayerStatusPanel1v1::refreshClones);
        events.AddEventListener(GlobalEvents::MultiplayerPingUpdated, this, &PlayerStatusPanel1v1::refreshValues);
    }
    Self().SetActive(visible);
    if (visible)
        refreshValues();
}

void PlayerStatusPanel1v1::ShowForGameIntro()
{
    _timeBeforeHidePanel = InitialShowTime;
    RefreshShouldBeVisible();
}

void PlayerStatusPanel1v1::slideIn()
{
    Self().SetActive(true);
    Find<Rectangle>()->SetAnchoredPosition(_visiblePosition + HiddenPositionOffset);
    Find<TweenMover>()->AnchoredPositionTo(_visiblePosition, ShowMoveHash);
    _timeBeforeHidePanel = TimeToStayVisibleOnCloneRefresh;
}

void PlayerStatusPanel1v1::OnFrame()
{
    if (_timeBeforeHidePanel > 0 && (_timeBeforeHidePanel -= Time().Delta) <= 0)
    {
        _timeBeforeHidePanel = -1;
        RefreshShouldBeVisible();
    }
    for (int player : {0, 1})
    {
        Row its = row(player);
        if (its.Refresh < 0 || Time().Now < its.Refresh)
            continue;
        its.Refresh = -1;
        if (its.Icons.ChildCount() > its.Target)
            shatterLastIcon(its);
        if (_timeBeforeHidePanel < 0) // the icon may have been the only reason to keep the panel open
            RefreshShouldBeVisible();
    }
}

// --- What it shows ---

PlayerStatusPanel1v1::Row PlayerStatusPanel1v1::row(int player)
{
    return player == 0 ? Row{*PlayerNamelabel1, *PlayerPing1, *CloneIconHolder1, _timeOfClone1Refresh,
                             _targetNumClonesToDisplay1}
                       : Row{*PlayerNamelabel2, *PlayerPing2, *CloneIconHolder2, _timeOfClone2Refresh,
                             _targetNumClonesToDisplay2};
}

void PlayerStatusPanel1v1::refreshValues()
{
    if (TheSession().IsServer() && !TheSession().IsSinglePlayer())
        return;
    refreshClones();
    int number = 0;
    for (MultiplayerPlayerInfoState* player : bothDuellists())
    {
        Row its = row(number++);
        its.Name.Text.clear();
        player->GetOrPrepareSafeDisplayName(
            [label = Ref(its.Name)](const std::string& name)
            {
                if (label)
                    label->Text = name;
            });
        const int ping = player->State()->Ping;
        its.Ping.Text = Translated("Ping:") + " " + std::to_string(ping);
        its.Ping.Tint = ping < 100 ? PingUnder100 : ping < 1000 ? PingUnder1000 : PingOver1000;
    }
}

void PlayerStatusPanel1v1::refreshClones()
{
    int number = 0;
    for (const MultiplayerPlayerInfoState* player : bothDuellists())
        setClones(row(number++), player->State()->NumClones);
}

void PlayerStatusPanel1v1::setClones(Row row, int clones)
{
    row.Target = clones;
    if (row.Icons.ChildCount() < clones)
    {
        while (row.Icons.ChildCount() > 0)
            row.Icons.Child(0).DestroyNow();
        for (int i = 0; i < clones; ++i)
            App::Current().World.Instantiate(*CloneIconTemplate, Placement(row.Icons)).SetLocalScale({1, 1, 1});
    }
    else if (row.Icons.ChildCount() > clones && row.Refresh < 0)
    {
        row.Refresh = Time().Now + WaitBeforeShatterClone;
        if (!Self().IsActiveSelf())
            slideIn();
    }
}

void PlayerStatusPanel1v1::shatterLastIcon(Row row) const
{
    Object& icon = row.Icons.Child(row.Icons.ChildCount() - 1);
    const Vector3 place = icon.Find<Rectangle>()->Position();
    for (const Ref<Object>& piece : ShatteredCloneTemplates)
        App::Current().World.Instantiate(*piece, Placement(*Self().Parent())).Find<Rectangle>()->SetPosition(place);
    icon.DestroyNow();
}

} // namespace tarnwick
