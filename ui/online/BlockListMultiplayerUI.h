#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BlockListMultiplayerEntryUI;
class PlayerInfoState;

/// The other players of the match, in the pause menu, to be blocked or reported. It is built anew whenever somebody
/// comes or goes; rows are used again.
class BlockListMultiplayerUI : public GamePanel
{
public:
    /// Seen while there is somebody in the list.
    Ref<Object> blockListLabel;
    Ref<Object> BlockListEntryTemplate, BlockListEntriesContainer;

    static void Describe(TypeOf<BlockListMultiplayerUI>& type);

    void Show();
    void Hide() override;
    /// Of any row.
    bool HasEntryOptionsVisible() const { return !_entriesWithOptions.empty(); }
    void HideAllOptions();

    void OnDestroyed() override { stopListening(); }

private:
    void stopListening();
    void updateUserList() { fill(nullptr); }
    void onRecordAttached(PlayerInfoState*) { fill(nullptr); }
    void onRecordDetached(PlayerInfoState* record) { fill(record); }
    /// Without one who is leaving just now.
    void fill(const PlayerInfoState* leaving);
    BlockListMultiplayerEntryUI& rowAt(size_t index);
    void onOptionsVisibilityChanged(BlockListMultiplayerEntryUI& row, bool isVisible);

    bool _hasGlobalEventsAttached = false;
    std::vector<Ref<BlockListMultiplayerEntryUI>> _entries, _entriesWithOptions;
    /// How often it was built: names may arrive when their rows are others' already.
    int _build = 0;
};

} // namespace tarnwick
