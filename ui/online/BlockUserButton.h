#pragma once
#include "engine/world/App.h"
#include "online/BlockListData.h"

namespace tarnwick
{

class Button;
enum class LoginIdentityProvider;

/// Blocks another player or lets him be met again, once the player has confirmed it. For the player himself there is
/// nothing to be seen.
class BlockUserButton : public Component
{
public:
    /// After it was confirmed.
    Signal<const BlockListData::Entry&> OnUserBlocked, OnUserUnblocked;

    static void Describe(TypeOf<BlockUserButton>& type);

    void Initialize(const std::string& playfabId, const std::string& userDisplayName, LoginIdentityProvider platformId);
    /// The one of its two buttons that is to be seen; none for the player himself.
    Button* ActiveButton() const { return _activeButton; }

    /// Whom another player has blocked. An answer always comes; one that cannot be read is an empty list.
    static void GetUserBlockListData(const std::string& playfabId,
                                     const std::function<void(const BlockListData&)>& whenRead);

    void OnCreated() override;

private:
    void onClicked();
    void change(const BlockListData::Entry& player, bool isBlocked);
    void showFace();

    /// Named by what they stand for: the first is seen on blocked players.
    Ref<Button> _blockUserButton, _unblockUserButton, _activeButton;
    BlockListData::Entry _player;
};

} // namespace tarnwick
