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

/// A mode that can be chosen.
struct GameModeCardData
{
    /// Ids of texts. The name is also what the on-screen controls know the mode by.
    std::string NameOfMode, Description;
    std::vector<BoundCall> ClickedCallback;
    std::shared_ptr<Sprite> ThumbnailSprite;
    bool DisableOnConsoles = false;

    static void Describe(TypeOf<GameModeCardData>& type);
};

/// The card of a mode. While it is selected, it grows and tells more.
class GameModeCardButton : public Component, public FocusReceiver
{
public:
    float MouseOverScale = 1;
    /// They take their colour 1 meanwhile.
    std::vector<Ref<UIColorSwapper>> MouseOverColorSwappers;
    Ref<Object> DescriptionRoot;
    Ref<Image> ThumbnailImage;
    Ref<Label> ButtonLabel, DescriptionLabel;

    static void Describe(TypeOf<GameModeCardButton>& type);

    void Initialize(const GameModeCardData& gameModeCardData);
    /// Also forgets that it was clicked.
    void PlayIdleAnimation();
    bool WasClicked() const { return _wasClicked; }
    /// What the button of its object calls.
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
