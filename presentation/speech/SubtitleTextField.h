#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

/// The line in which one reads what the commentators say, in the colour of whoever speaks.
class SubtitleTextField : public Component
{
public:
    Ref<Label> TextField;
    /// It makes way for the displays of games with others.
    float OffsetYForMultiplayerStats = 0, OffsetYForBattleRoyaleMenus = 0;
    /// What buttons for thumbs take at the left and at the right.
    Vector2 RoomOfButtons;

    static void Describe(TypeOf<SubtitleTextField>& type);
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void refreshFont();
    void showSentence();
    void clear() { TextField->Text.clear(); }
    void takePlace();
    float verticalOffset() const;

    Vector2 _startPosition;
    float _startWidth = 0;
    bool _isBetweenButtons = false;
    float _originalFontSize = -1;
    float _originalOutline = 0;
};

} // namespace tarnwick
