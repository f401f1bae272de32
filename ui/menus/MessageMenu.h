#pragma once

#include "ui/widgets/GamePanel.h"
#include <optional>

namespace tarnwick
{

class Button;
class Image;
class Label;

/// The message box: a title, a text and up to two buttons.
class MessageMenu : public GamePanel
{
public:
    enum class ButtonLayout
    {
        NoButton = 0,
        OkButton = 1,
        EnableDisableButtons = 2
    };

    enum class PressedButton
    {
        None = -1,
        Ok = 0,
        Enable = 1,
        Disable = 2
    };

    /// Texts are shown as they are given; those that are left out stay as they were.
    struct Args
    {
        std::optional<std::string> Title, Description;
        /// Of "enable" and "disable"; they count only together.
        std::optional<std::string> LeftButtonText, RightButtonText;
        std::optional<std::string> OkButtonText;
        /// Going back closes it, as "OK" or "disable" would, or the one that is named here.
        bool HideOnBackButtonPress = true;
        std::optional<PressedButton> BackButtonMeans;
        /// Off for texts with names that people gave themselves.
        bool HasMarkup = true;
        std::optional<Colour> OutlineColor;
        MessageMenu::ButtonLayout ButtonLayout = MessageMenu::ButtonLayout::OkButton;
        /// Called once at the most. It may show the box again.
        Callback<PressedButton> OnButtonPressed;
    };

    static void Describe(TypeOf<MessageMenu>& type);

    /// Replaces what it is showing.
    void Show(const Args& args);
    /// With None nobody is called.
    void Hide(PressedButton invokeOnPressAction);
    void Hide() override { Hide(PressedButton::None); }
    void OnEscapePressed();
    bool StepBack(const BackPress&) override { return OnEscapePressed(), true; }
    /// Something may have been said already.
    void InitializeUI() override {}
    void OnPressedButton(PressedButton button) { Hide(button); }

    void SetOkButtonText(const std::string& newOkButtonText);
    void SetEnableDisableButtonsText(const std::string& newEnableButtonText, const std::string& newDisableButtonText);

    Label& DescriptionField() const;
    Label& OkButtonText() const;
    Label& EnableButtonText() const;
    Label& DisableButtonText() const;

private:
    Ref<Image> _background;
    Ref<Label> _title, _description;
    Ref<Button> _okButton, _enableButton, _disableButton;
    Callback<PressedButton> _onOkPressed;
    ButtonLayout _layout = ButtonLayout::OkButton;
    bool _hideOnBackButtonPress = true;
    std::optional<PressedButton> _backButtonMeans;
    Ref<Object> _lastControllerTarget;
};

} // namespace tarnwick
