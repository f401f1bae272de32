#pragma once
#include "engine/world/App.h"
#include "online/BlockListData.h"

namespace tarnwick
{

class Button;
enum class LoginIdentityProvider;

/// Blocks or unblocks another player after confirmation. Hidden for the local player.
class BlockUserButton : public Component
{
public:
    /// Called after the player has confirmed.
    Signal<const BlockListData::Entry&> OnUserBlocked, OnUserUnblocked;

    static void Describe(TypeOf<BlockUserButton>& type);

    void Initialize(const std::string& playfabId, const std::string& userDisplayName, LoginIdentityProvider platformId);
    /// The visible one of its two buttons, or null for the local player.
    Button* ActiveButton() const { return _activeButton; }

    /// Gets the list of players whom another player has blocked. The callback is always called; if the list cannot be
    /// read, it is empty.
    static void GetUserBlockListData(const std::string& playfabId,
                                     const std::function<void(const BlockListData&)>& whenRead);

    void OnCreated() override;
    void OnEnabled() override { follow(); }
    void OnFrame() override { follow(); }

private:
    /// The list can also change in the settings.
    void follow();
    void onClicked();
    void change(const BlockListData::Entry& player, bool isBlocked);
    void showFace();

    /// Named after the state that they show: the first is visible on blocked players.
    Ref<Button> _blockUserButton, _unblockUserButton, _activeButton;
    BlockListData::Entry _player;
};

} // namespace tarnwick
