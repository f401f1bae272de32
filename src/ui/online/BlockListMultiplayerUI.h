#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BlockListMultiplayerEntryUI;
class PlayerInfoState;

/// Lists the other players of the match in the pause menu, so that they can be blocked or reported. The list is rebuilt
/// whenever a player joins or leaves; rows are reused.
class BlockListMultiplayerUI : public GamePanel
{
public:
    /// Shown while the list is not empty.
    Ref<Object> blockListLabel;
    Ref<Object> BlockListEntryTemplate, BlockListEntriesContainer;

    static void Describe(TypeOf<BlockListMultiplayerUI>& type);

    void Show();
    void Hide() override;
    /// True if any row shows its options.
    bool HasEntryOptionsVisible() const { return !_entriesWithOptions.empty(); }
    void HideAllOptions();

private:
    void stopListening();
    void updateUserList() { fill(nullptr); }
    void onRecordAttached(PlayerInfoState*) { fill(nullptr); }
    void onRecordDetached(PlayerInfoState* record) { fill(record); }
    /// `leaving` is a player who is just leaving, and is left out.
    void fill(const PlayerInfoState* leaving);
    BlockListMultiplayerEntryUI& rowAt(size_t index);
    void onOptionsVisibilityChanged(BlockListMultiplayerEntryUI& row, bool isVisible);

    bool _hasGlobalEventsAttached = false;
    std::vector<Ref<BlockListMultiplayerEntryUI>> _entries, _entriesWithOptions;
    /// Counts rebuilds, because names may arrive when their rows already belong to other players.
    int _build = 0;
};

} // namespace tarnwick
