#pragma once

#include "engine/ui/FocusReceiver.h"
#include "engine/world/App.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

class Image;
class Label;
class Sprite;
class UIColorSwapper;

/// A game mode that the player can choose.
struct GameModeCardData
{
    /// Text ids. `NameOfMode` also identifies the mode for the on-screen controls.
    std::string NameOfMode, Description;
    std::vector<BoundCall> ClickedCallback;
    std::shared_ptr<Sprite> ThumbnailSprite;
    bool DisableOnConsoles = false;

    static void Describe(TypeOf<GameModeCardData>& type);
};

/// The card of a game mode. While it is selected, it is larger and shows more text.
class GameModeCardButton : public Component, public FocusReceiver
{
public:
    float MouseOverScale = 1;
    /// They switch to colour 1 while the card is selected.
    std::vector<Ref<UIColorSwapper>> MouseOverColorSwappers;
    Ref<Object> DescriptionRoot;
    Ref<Image> ThumbnailImage;
    Ref<Label> ButtonLabel, DescriptionLabel;

    static void Describe(TypeOf<GameModeCardButton>& type);

    void Initialize(const GameModeCardData& gameModeCardData);
    /// Also resets the clicked state.
    void PlayIdleAnimation();
    bool WasClicked() const { return _wasClicked; }
    /// Called by the button on this object.
    void OnClicked();

    void OnEnabled() override { highlight(false); }
    void OnSelected() override { highlight(true); }
    void OnDeselected() override { highlight(false); }

private:
    void highlight(bool isOn);

    GameModeCardData _gameModeData;
    bool _wasClicked = false;
};

} // namespace tarnwick
