#pragma once
#include "online/BlockListData.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BlockUserButton;
class Button;
class Label;
class PlatformIcon;
class Selectable;

/// One player whom the local player has blocked.
class BlockListSettingsEntryUI : public Component
{
public:
    Ref<Label> UserDisplayNameLabel;
    Ref<tarnwick::PlatformIcon> PlatformIcon;
    Ref<tarnwick::BlockUserButton> BlockUserButton;
    BlockListData::Entry BlockListEntryData;
    Signal<const BlockListData::Entry&> OnUnblocked, OnBlocked;

    static void Describe(TypeOf<BlockListSettingsEntryUI>& type);
    void Initialize(const BlockListData::Entry& entry);
    void OnCreated() override;
};

/// The players whom the local player has blocked. Each page holds as many as there are rows. An unblocked player keeps
/// their row, so that a mistake can be undone.
class BlockListSettingsUI : public GamePanel
{
public:
    // Tags that mark servers with the players on them and those whom they have blocked. Matchmaking uses them to avoid
    // such servers.
    static constexpr const char *PARTICIPANT_TAG_VALUE = "Joined", *BLOCKED_USER_TAG_VALUE = "Blocked";

    /// Spins during login.
    Ref<Object> LoadingRotator;
    Ref<Object> MainContainer, BlockedUserListContainer;
    Ref<Button> NextPageButton, PreviousPageButton;
    Ref<Label> pageCountText;

    static void Describe(TypeOf<BlockListSettingsUI>& type);

    void Show();

    void OnCreated() override;

private:
    void nextPage() { fillBlockList(_page + 1); }
    void previousPage() { fillBlockList(_page - 1); }
    void prepareBlockList();
    void stopListening();
    void onLoggedIn();
    void onLoginFailed();
    void fillBlockList(int page);
    int pageSize() const { return static_cast<int>(_UIEntries.size()); }
    bool hasNextPage() const { return pageSize() * (_page + 1) < static_cast<int>(_entries.size()); }
    /// Links the page buttons to each other and to the last row. If the selected button can no longer be pressed, the
    /// focus moves on.
    void linkPageButtons(Selectable* lastBlockButton);
    void onBlockStateChanged(const BlockListData::Entry& entry);

    bool _isBeingInitialized = false;
    std::vector<Ref<BlockListSettingsEntryUI>> _UIEntries;
    /// The block list as it was when the panel opened.
    std::vector<BlockListData::Entry> _entries;
    int _page = 0;
};

} // namespace tarnwick
