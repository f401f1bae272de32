#include "ui/match/KillFeedUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Rectangle.h"
#include "ui/match/KillFeedItem.h"
#include "ui/match/MultiplayerPlayerInfoLabel.h"

namespace tarnwick
{

void KillFeedUI::Describe(TypeOf<KillFeedUI>& type)
{
    type.Field("KillFeedItemPool", &KillFeedUI::KillFeedItemPool);
    type.Field("SpacingY", &KillFeedUI::SpacingY);
}

void KillFeedUI::Show()
{
    Self().SetActive(true);
    KillFeedItemPool.DestroyAllObjects();
    _numberOfKillFeedItemsCreated = 0;
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerKillEventReceived, this,
                                                         &KillFeedUI::onKillEventReceived);
}

void KillFeedUI::Hide()
{
    GamePanel::Hide();
    clear();
}

void KillFeedUI::clear()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (std::exchange(_hasAddedEventListeners, false) && events)
        events->RemoveEventListener(GlobalEvents::MultiplayerKillEventReceived, this, &KillFeedUI::onKillEventReceived);
    KillFeedItemPool.DestroyAllObjects();
}

KillFeedItem& KillFeedUI::addLine(Object& parent, Vector2 place)
{
    Object& line = *KillFeedItemPool.InstantiateNewObject();
    line.SetParent(&parent, Keep::LocalPose);
    line.Find<Rectangle>()->SetAnchoredPosition(place);
    return *line.Find<KillFeedItem>();
}

void KillFeedUI::onKillEventReceived(MultiplayerKillEvent* killEvent)
{
    if (SettingsManager::Instance()->ShouldHideGameUI())
        return;
    addLine(Self(), {0, SpacingY * static_cast<float>(_numberOfKillFeedItemsCreated)})
        .PlayAnimationFor(*killEvent, Callback<>(this, &KillFeedUI::onKillFeedItemFinished), false);
    ++_numberOfKillFeedItemsCreated;
}

void KillFeedUI::onKillFeedItemFinished()
{
    if (KillFeedItemPool.GetNumActiveObjects() == 0)
        _numberOfKillFeedItemsCreated = 0;
}

void KillFeedUI::CreateKillFeedItemForPlayerInfoLabel(const MultiplayerPlayerInfoLabel& playerLabel,
                                                      const MultiplayerKillEvent& killEvent)
{
    addLine(playerLabel.Self(), {playerLabel.GetKillFeedXOffset(), 0}).PlayPlayerInfoLabelAnimationFor(killEvent);
}

} // namespace tarnwick
