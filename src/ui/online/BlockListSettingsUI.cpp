#include "ui/online/BlockListSettingsUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "online/MultiplayerLoginManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/online/BlockUserButton.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/PlatformIcon.h"

namespace tarnwick
{

namespace
{
constexpr float secondsBeforePageFocus = 0.3f;
}

// --- A row ---

void BlockListSettingsEntryUI::Describe(TypeOf<BlockListSettingsEntryUI>& type)
{
    using T = BlockListSettingsEntryUI;
    type.Field("UserDisplayNameLabel", &T::UserDisplayNameLabel);
    type.Field("PlatformIcon", &T::PlatformIcon);
    type.Field("BlockUserButton", &T::BlockUserButton);
}

void BlockListSettingsEntryUI::OnCreated()
{
    BlockUserButton->OnUserUnblocked.Add(Callback<const BlockListData::Entry&>(
        *this, [this](const BlockListData::Entry& entry) { OnUnblocked(entry); }));
    BlockUserButton->OnUserBlocked.Add(
        Callback<const BlockListData::Entry&>(*this, [this](const BlockListData::Entry& entry) { OnBlocked(entry); }));
}

void BlockListSettingsEntryUI::Initialize(const BlockListData::Entry& entry)
{
    const auto platform = static_cast<LoginIdentityProvider>(entry.PlatformId);
    BlockListEntryData = entry;
    UserDisplayNameLabel->Text = entry.DisplayName;
    BlockUserButton->Initialize(entry.PlayfabId, entry.DisplayName, platform);
    PlatformIcon->Initialize(entry.PlayfabId, platform);
}

// --- The page ---

void BlockListSettingsUI::Describe(TypeOf<BlockListSettingsUI>& type)
{
    using T = BlockListSettingsUI;
    type.Base<GamePanel>();
    type.Field("LoadingRotator", &T::LoadingRotator);
    type.Field("MainContainer", &T::MainContainer);
    type.Field("BlockedUserListContainer", &T::BlockedUserListContainer);
    type.Field("NextPageButton", &T::NextPageButton);
    type.Field("PreviousPageButton", &T::PreviousPageButton);
    type.Field("pageCountText", &T::pageCountText);
}

void BlockListSettingsUI::OnCreated()
{
    for (BlockListSettingsEntryUI* row : BlockedUserListContainer->AllBelow<BlockListSettingsEntryUI>(Look::Everywhere))
    {
        row->OnUnblocked.Add(this, &BlockListSettingsUI::onBlockStateChanged);
        row->OnBlocked.Add(this, &BlockListSettingsUI::onBlockStateChanged);
        row->Self().SetActive(false);
        _UIEntries.emplace_back(row);
    }
    NextPageButton->Clicked.Add(this, &BlockListSettingsUI::nextPage);
    PreviousPageButton->Clicked.Add(this, &BlockListSettingsUI::previousPage);
    NextPageButton->Interactable = PreviousPageButton->Interactable = false;
    pageCountText->Text.clear();
}

void BlockListSettingsUI::Show()
{
    Self().SetActive(true);
    MainContainer->SetActive(true);
    prepareBlockList();
}

void BlockListSettingsUI::prepareBlockList()
{
    if (_isBeingInitialized)
        return;
    MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    const BlockListData* blocked = login.GetLocalPlayerBlockList();
    const bool isThere = login.IsLoggedIntoPlayfab() && blocked;
    LoadingRotator->SetActive(!isThere);
    _entries = isThere ? blocked->BlockList : std::vector<BlockListData::Entry>();
    fillBlockList(0);
    if (!isThere)
    {
        _isBeingInitialized = true;
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::PlayfabLoginSuccess, this, &BlockListSettingsUI::onLoggedIn);
        events.AddEventListener(GlobalEvents::PlayfabLoginFail, this, &BlockListSettingsUI::onLoginFailed);
        login.AuthorizeWithPlayfab(false);
    }
    else if (!_entries.empty())
        FocusOn(*BlockedUserListContainer->FindBelow<Selectable>());
}

void BlockListSettingsUI::stopListening()
{
    _isBeingInitialized = false;
    if (GlobalEventManager* events = GlobalEventManager::Instance())
    {
        events->RemoveEventListener(GlobalEvents::PlayfabLoginSuccess, this, &BlockListSettingsUI::onLoggedIn);
        events->RemoveEventListener(GlobalEvents::PlayfabLoginFail, this, &BlockListSettingsUI::onLoginFailed);
    }
}

void BlockListSettingsUI::onLoggedIn()
{
    stopListening();
    if (Self().IsActive())
        prepareBlockList();
}

void BlockListSettingsUI::onLoginFailed()
{
    stopListening();
    LoadingRotator->SetActive(false);
    if (!Self().IsActive())
        return;
    MessageMenu::Args args;
    args.Title = LocalizedStrings::BLOCK_LIST_ERROR();
    args.Description = LocalizedStrings::BLOCK_LIST_ERROR_DESCRIPTION();
    args.OnButtonPressed = Callback<MessageMenu::PressedButton>(*this, [this](MessageMenu::PressedButton) { Hide(); });
    GameUIRoot::Instance()->MessageMenu->Show(args);
}

void BlockListSettingsUI::fillBlockList(int page)
{
    _page = page;
    const int count = static_cast<int>(_entries.size());
    Selectable* lastBlockButton = nullptr;
    for (int i = 0; i < pageSize(); ++i)
    {
        BlockListSettingsEntryUI& row = *_UIEntries[static_cast<size_t>(i)];
        const int index = page * pageSize() + i;
        row.Self().SetActive(index < count);
        if (index >= count)
            continue;
        row.Initialize(_entries[static_cast<size_t>(index)]);
        lastBlockButton = row.BlockUserButton->ActiveButton();
    }
    linkPageButtons(lastBlockButton);
    pageCountText->Text = Format("{0}/{1}", page + 1, std::max(0, count - 1) / std::max(1, pageSize()) + 1);
}

void BlockListSettingsUI::linkPageButtons(Selectable* lastBlockButton)
{
    Button &next = *NextPageButton, &previous = *PreviousPageButton;
    previous.RightOf = next;
    next.LeftOf = previous;
    InputManager& input = *InputManager::Instance();
    const auto giveFocusTo = [&](Selectable* control)
    { input.SetControllerSelectTargetDelayedByTime(control ? &control->Self() : nullptr, secondsBeforePageFocus); };
    const Object* selected = input.GetCurrentControllerTarget();
    if (selected == &next.Self() && !hasNextPage())
    {
        giveFocusTo(_page == 0 ? lastBlockButton : &previous);
        if (_page > 0)
            previous.RightOf = nullptr;
    }
    else if (selected == &previous.Self() && _page == 0)
    {
        giveFocusTo(hasNextPage() ? &next : lastBlockButton);
        if (hasNextPage())
            next.LeftOf = nullptr;
    }
    next.Interactable = hasNextPage();
    previous.Interactable = _page > 0;
    next.Above = previous.Above = lastBlockButton;
}

void BlockListSettingsUI::onBlockStateChanged(const BlockListData::Entry& entry)
{
    for (size_t i = 0; i < _UIEntries.size(); ++i)
    {
        const BlockListSettingsEntryUI& row = *_UIEntries[i];
        if (!row.Self().IsActive() || row.BlockListEntryData.PlayfabId != entry.PlayfabId)
            continue;
        Button* button = row.BlockUserButton->ActiveButton();
        FocusOn(*button);
        if (i + 1 == _UIEntries.size() || !_UIEntries[i + 1]->Self().IsActive())
            linkPageButtons(button);
        return;
    }
    TheLog().Message("The list has no row for a player who was blocked or unblocked: " + entry.PlayfabId);
}

} // namespace tarnwick
