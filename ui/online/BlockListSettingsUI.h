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

/// One of the players whom this one has blocked.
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

/// The players whom this one has blocked, in pages of as many as there are rows. One who is unblocked keeps his row, so
/// that a slip can be undone.
class BlockListSettingsUI : public GamePanel
{
public:
    // How servers are tagged with players, for those who look for one.
    static constexpr const char *PARTICIPANT_TAG_VALUE = "Joined", *BLOCKED_USER_TAG_VALUE = "Blocked";

    /// Turns while the player is being logged in.
    Ref<Object> LoadingRotator;
    Ref<Object> MainContainer, BlockedUserListContainer;
    Ref<Button> NextPageButton, PreviousPageButton;
    Ref<Label> pageCountText;

    static void Describe(TypeOf<BlockListSettingsUI>& type);

    void Show();

    void OnCreated() override;
    void OnDestroyed() override { stopListening(); }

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
    /// The page buttons lead to each other and up to the last row; what can no longer be pressed gives the focus on.
    void linkPageButtons(Selectable* lastBlockButton);
    void onBlockStateChanged(const BlockListData::Entry& entry);

    bool _isBeingInitialized = false;
    std::vector<Ref<BlockListSettingsEntryUI>> _UIEntries;
    /// As the list was when it was opened.
    std::vector<BlockListData::Entry> _entries;
    int _page = 0;
};

} // namespace tarnwick
