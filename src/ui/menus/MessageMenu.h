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

    /// Texts are shown as given. Those that are left out keep their previous value.
    struct Args
    {
        std::optional<std::string> Title, Description;
        /// Texts of the "enable" and "disable" buttons. They are ignored unless both are set.
        std::optional<std::string> LeftButtonText, RightButtonText;
        std::optional<std::string> OkButtonText;
        /// If true, going back closes the box. It then counts as pressing "OK" or "disable", unless `BackButtonMeans`
        /// names another button.
        bool HideOnBackButtonPress = true;
        std::optional<PressedButton> BackButtonMeans;
        /// Set this to false for texts that contain names chosen by users.
        bool HasMarkup = true;
        std::optional<Colour> OutlineColor;
        MessageMenu::ButtonLayout ButtonLayout = MessageMenu::ButtonLayout::OkButton;
        /// Called at most once. The callback may show the box again.
        Callback<PressedButton> OnButtonPressed;
    };

    static void Describe(TypeOf<MessageMenu>& type);

    /// Replaces the current message, if any.
    void Show(const Args& args);
    /// With `None`, the callback is not called.
    void Hide(PressedButton invokeOnPressAction);
    void Hide() override { Hide(PressedButton::None); }
    void OnEscapePressed();
    bool StepBack(const BackPress&) override { return OnEscapePressed(), true; }
    /// Must not hide the box, since a message may already be showing.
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
