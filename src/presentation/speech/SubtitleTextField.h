#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

/// The subtitles of the commentators, in the colour of the speaker.
class SubtitleTextField : public Component
{
public:
    Ref<Label> TextField;
    /// Move the subtitles away from the displays of multiplayer games.
    float OffsetYForMultiplayerStats = 0, OffsetYForBattleRoyaleMenus = 0;
    /// Width that the touch buttons need on the left and on the right.
    Vector2 RoomOfButtons;
    /// While the upgrade tree is open, the subtitles are in its free corner. There, long sentences get smaller letters.
    Vector2 PlaceBelowTree, SizeBelowTree;

    static void Describe(TypeOf<SubtitleTextField>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    void refreshFont();
    void showSentence();
    void clear() { TextField->Text.clear(); }
    void takePlace();
    float verticalOffset() const;

    Vector2 _startPosition, _startSize;
    bool _isBetweenButtons = false, _isBelowTree = false;
    float _originalFontSize = -1;
    float _originalOutline = 0;
};

} // namespace tarnwick
