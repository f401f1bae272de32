#include "ui/online/BlockListMultiplayerUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "ui/online/BlockListMultiplayerEntryUI.h"
#include "ui/widgets/PlatformIcon.h"

namespace tarnwick
{

void BlockListMultiplayerUI::Describe(TypeOf<BlockListMultiplayerUI>& type)
{
    using T = BlockListMultiplayerUI;
    type.Base<GamePanel>();
    type.Field("blockListLabel", &T::blockListLabel);
    type.Field("BlockListEntryTemplate", &T::BlockListEntryTemplate);
    type.Field("BlockListEntriesContainer", &T::BlockListEntriesContainer);
}

void BlockListMultiplayerUI::Show()
{
    Self().SetActive(true);
    if (!std::exchange(_hasGlobalEventsAttached, true))
    {
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                                &BlockListMultiplayerUI::updateUserList);
        events.AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateAttached, this,
                                &BlockListMultiplayerUI::onRecordAttached);
        events.AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateDetached, this,
                                &BlockListMultiplayerUI::onRecordDetached);
    }
    updateUserList();
}

void BlockListMultiplayerUI::Hide()
{
    HideAllOptions();
    stopListening();
    GamePanel::Hide();
}

void BlockListMultiplayerUI::stopListening()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!std::exchange(_hasGlobalEventsAttached, false) || !events)
        return;
    events->RemoveEventListener(GlobalEvents::NumMultiplayerPlayersChanged, this,
                                &BlockListMultiplayerUI::updateUserList);
    events->RemoveEventListener(GlobalEvents::MultiplayerPlayerInfoStateAttached, this,
                                &BlockListMultiplayerUI::onRecordAttached);
    events->RemoveEventListener(GlobalEvents::MultiplayerPlayerInfoStateDetached, this,
                                &BlockListMultiplayerUI::onRecordDetached);
}

void BlockListMultiplayerUI::fill(const PlayerInfoState* leaving)
{
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    const int build = ++_build;
    size_t count = 0;
    for (MultiplayerPlayerInfoState* player : players.GetAllPlayerInfoStates())
    {
        if (player->IsDetached() || player->State() == leaving || !player->ShouldBeVisibleToPlayers() ||
            player == players.GetLocalPlayerInfoState())
            continue;
        const size_t index = count++;
        const std::string id = player->State()->PlayFabID;
        const auto platform = player->State()->PlatformID.As<LoginIdentityProvider>();
        if (index < _entries.size() && _entries[index]->PlayfabId() != id)
            _entries[index]->Reset();
        player->GetOrPrepareSafeDisplayName(
            [self = Ref(this), build, index, id, platform](const std::string& name)
            {
                if (self && self->_build == build)
                    self->rowAt(index).Initialize(name, id, platform);
            });
    }
    blockListLabel->SetActive(count > 0);
    for (size_t i = count; i < _entries.size(); ++i)
        _entries[i]->Reset();
}

BlockListMultiplayerEntryUI& BlockListMultiplayerUI::rowAt(size_t index)
{
    while (_entries.size() <= index)
    {
        auto& row = *App::Current()
                         .World.Instantiate(*BlockListEntryTemplate, Placement(*BlockListEntriesContainer))
                         .Find<BlockListMultiplayerEntryUI>();
        row.OnOptionsVisibilityChanged.Add(this, &BlockListMultiplayerUI::onOptionsVisibilityChanged);
        row.Self().SetActive(false);
        _entries.emplace_back(row);
    }
    _entries[index]->Self().SetActive(true);
    return *_entries[index];
}

void BlockListMultiplayerUI::HideAllOptions()
{
    const auto open = _entriesWithOptions;
    for (const auto& row : open)
        row->HideOptions();
}

void BlockListMultiplayerUI::onOptionsVisibilityChanged(BlockListMultiplayerEntryUI& row, bool isVisible)
{
    if (isVisible)
    {
        HideAllOptions();
        _entriesWithOptions.emplace_back(row);
    }
    else
        std::erase_if(_entriesWithOptions, [&](const auto& one) { return one.Get() == &row; });
}

} // namespace tarnwick
