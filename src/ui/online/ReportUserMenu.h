#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Dropdown;
class Label;
class TextInput;

/// The form for reporting a player, on top of the pause menu.
class ReportUserMenu : public GamePanel
{
public:
    Ref<Label> ReportHeader;
    Ref<Dropdown> CauseDropdown;
    Ref<TextInput> DescriptionText;
    Ref<Button> CancelButton, ReportButton;
    /// Text ids. Reports contain the id, so they do not depend on the player's language.
    std::vector<std::string> ReportTypeOptions;

    static void Describe(TypeOf<ReportUserMenu>& type);

    void Show(const std::string& reportedUserDisplayName, const std::string& reportedUserPlayfabId,
              const Callback<>& onReportSent);
    void Hide() override;
    /// Only "cancel" closes the form. "Pause" closes the whole pause menu.
    bool StepBack(const BackPress& press) override { return press.Cancel && GamePanel::StepBack(press); }

    void OnCreated() override;

private:
    void fillCauses();
    void send();

    Ref<Object> _lastSelectedObject;
    std::string _displayName, _playfabId;
    Callback<> _onReportSent;
};

} // namespace tarnwick
