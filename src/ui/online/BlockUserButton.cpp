#include "ui/online/BlockUserButton.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "online/MultiplayerLoginManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/PlatformIcon.h"

namespace tarnwick
{

void BlockUserButton::Describe(TypeOf<BlockUserButton>& type)
{
    type.Field("_blockUserButton", &BlockUserButton::_blockUserButton);
    type.Field("_unblockUserButton", &BlockUserButton::_unblockUserButton);
}

void BlockUserButton::OnCreated()
{
    for (const Ref<Button>& button : {_blockUserButton, _unblockUserButton})
    {
        button->Clicked.Add(this, &BlockUserButton::onClicked);
        button->Self().SetActive(false);
    }
}

void BlockUserButton::Initialize(const std::string& playfabId, const std::string& userDisplayName,
                                 LoginIdentityProvider platformId)
{
    _player = {playfabId, userDisplayName, static_cast<int>(platformId)};
    const bool isOther = playfabId != MultiplayerLoginManager::Instance()->GetLocalPlayFabID();
    Self().SetActive(isOther);
    if (isOther)
        return showFace();
    _player = {};
    _activeButton = nullptr;
    _blockUserButton->Self().SetActive(false);
    _unblockUserButton->Self().SetActive(false);
}

void BlockUserButton::follow()
{
    if (!_player.PlayfabId.empty())
        showFace();
}

void BlockUserButton::showFace()
{
    const BlockListData* list = MultiplayerLoginManager::Instance()->GetLocalPlayerBlockList();
    const bool isBlocked = list && list->Has(_player.PlayfabId);
    _blockUserButton->Self().SetActive(isBlocked);
    _unblockUserButton->Self().SetActive(!isBlocked);
    _activeButton = isBlocked ? _blockUserButton : _unblockUserButton;
}

void BlockUserButton::onClicked()
{
    const BlockListData* list = MultiplayerLoginManager::Instance()->GetLocalPlayerBlockList();
    if (_player.PlayfabId.empty() || !list)
        return;
    const bool isBlocked = list->Has(_player.PlayfabId);
    FocusOn(isBlocked ? *_blockUserButton : *_unblockUserButton);
    const std::string question = isBlocked ? "unblock user " : "block user ";
    MessageMenu::Args args;
    args.Title = Format(Translated(question + "title"), _player.DisplayName);
    args.Description = Translated(question + "message");
    args.LeftButtonText = Translated(question + "cancel");
    args.RightButtonText = Translated(question + "confirm");
    args.ButtonLayout = MessageMenu::ButtonLayout::EnableDisableButtons;
    args.BackButtonMeans = MessageMenu::PressedButton::Enable;
    args.HasMarkup = false; // it contains names that players have chosen
    // The row may show another player by the time the answer is given.
    args.OnButtonPressed =
        Callback<MessageMenu::PressedButton>(*this,
                                             [this, player = _player, isBlocked](MessageMenu::PressedButton button)
                                             {
                                                 if (button == MessageMenu::PressedButton::Disable)
                                                     change(player, !isBlocked);
                                             });
    GameUIRoot::Instance()->MessageMenu->Show(args);
}

void BlockUserButton::change(const BlockListData::Entry& player, bool isBlocked)
{
    MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    std::vector<BlockListData::Entry>& list = login.GetLocalPlayerBlockList()->BlockList;
    std::erase_if(list, [&](const BlockListData::Entry& entry) { return entry.PlayfabId == player.PlayfabId; });
    if (isBlocked)
        list.push_back(player);
    if (_player.PlayfabId == player.PlayfabId)
    {
        showFace();
        FocusOn(*_activeButton);
    }
    login.UpdateLocalPlayerBlockList(false, 3);
    (isBlocked ? OnUserBlocked : OnUserUnblocked)(player);
}

void BlockUserButton::GetUserBlockListData(const std::string& playfabId,
                                           const std::function<void(const BlockListData&)>& whenRead)
{
    BlockListData::Request(playfabId,
                           [=](const BackendAnswer& answer, const std::optional<BlockListData>& list)
                           {
                               if (answer.HasFailed())
                                   TheLog().Warning(
                                       Format("An error has occured while retrieveing user {0} data: {1} - {2}",
                                              playfabId, answer.ErrorName, answer.ErrorMessage));
                               whenRead(list.value_or(BlockListData()));
                           });
}

} // namespace tarnwick
