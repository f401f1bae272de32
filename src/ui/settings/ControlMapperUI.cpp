#include "ui/settings/ControlMapperUI.h"

#include "core/foundation/GameVersionManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/world/App.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
constexpr ControllerKind mappedKinds[] = {ControllerKind::Keyboard, ControllerKind::Mouse, ControllerKind::Joystick};
} // namespace

void ControlMapperUI::Describe(TypeOf<ControlMapperUI>& type)
{
    using T = ControlMapperUI;
    type.Base<GamePanel>();
    type.Field("RowTemplate", &T::RowTemplate);
    type.Field("List", &T::List);
    type.Field("ListeningPanel", &T::ListeningPanel);
    type.Field("ListeningTitle", &T::ListeningTitle);
    type.Field("ListeningText", &T::ListeningText);
    type.Field("Notice", &T::Notice);
    type.Field("HiddenOnConsoles", &T::HiddenOnConsoles);
    type.Method("OnResetClicked", &T::OnResetClicked);
}

void ControlMapperUI::OnCreated()
{
    Input& input = App::Current().Get<Input>();
    mapper().Changed.Add(this, &ControlMapperUI::refresh);
    mapper().Refused.Add(this, &ControlMapperUI::tellRefused);
    for (auto* notice : {&input.Connected, &input.Disconnected})
        notice->Add({*this, [this](const ControllerNotice&) { refresh(); }});
    input.LayoutChanged.Add(this, &ControlMapperUI::refresh);
}

void ControlMapperUI::Open()
{
    Self().SetActive(true);
    Object& table = List->Content->Self();
    for (size_t i = table.Children().size(), count = mapper().Rows().size(); i < count; ++i)
    {
        Object& line = App::Current().World.Instantiate(*RowTemplate, Placement(table));
        for (ControllerKind kind : mappedKinds)
            line.ChildNamed(EnumName(kind))->Find<Button>()->Clicked.Add({*this, [this, i, kind] { listen(i, kind); }});
    }
    if (GameVersionManager::IsConsoleBuild())
        SetShown(HiddenOnConsoles, false);
    mapper().Open();
    refresh();
    List->SetVerticalPosition(1);
    const bool hasJoystick = !App::Current().Get<Input>().Player().Joysticks().empty();
    FocusOn(table.Child(0).ChildNamed(hasJoystick ? "Joystick" : "Keyboard"));
}

bool ControlMapperUI::Close(bool force)
{
    if (!IsOpen())
        return true;
    const bool wasListening = mapper().IsListening();
    stopListening();
    if (wasListening && !force)
        return false;
    mapper().Close(true);
    Self().SetActive(false);
    return true;
}

void ControlMapperUI::refresh()
{
    const bool hasJoystick = !App::Current().Get<Input>().Player().Joysticks().empty();
    const std::vector<ControlMapper::Row> all = mapper().Rows();
    const auto lines = List->Content->Self().Children();
    for (size_t i = 0; i < lines.size(); ++i)
    {
        lines[i]->ChildNamed("Name")->Find<Label>()->Text = all[i].Name;
        for (ControllerKind kind : mappedKinds)
        {
            Object& cell = *lines[i]->ChildNamed(EnumName(kind));
            const std::string elements = mapper().Elements(all[i], kind);
            cell.FindBelow<Label>(Look::Everywhere)->Text = elements.empty() ? "–" : elements;
            cell.Find<Button>()->Interactable = kind != ControllerKind::Joystick || hasJoystick;
            cell.SetActive(kind == ControllerKind::Joystick || !GameVersionManager::IsConsoleBuild());
        }
    }
    const std::vector<std::string>& robbed = mapper().Robbed();
    Notice->Text = robbed.empty() ? "" : Translated("keyTakenFrom") + " " + Join(robbed, ", ");
}

void ControlMapperUI::tellRefused(const std::string& element)
{
    ListeningText->Text = element + "\n" + Translated("keyCannotBeTaken");
}

void ControlMapperUI::listen(size_t row, ControllerKind kind)
{
    const ControlMapper::Row chosen = mapper().Rows().at(row);
    _row = row;
    _listensTo = kind;
    mapper().Listen(chosen, kind);
    ListeningTitle->Text = chosen.Name;
    const bool isLook = kind == ControllerKind::Mouse && mapper().TakesMovement(chosen);
    ListeningText->Text = Translated(isLook ? "listenForLook" : "listenFor" + std::string(EnumName(kind)));
    ListeningPanel->SetActive(true);
    FocusOn(List->Content->Self().Child(static_cast<int>(row)).ChildNamed(EnumName(kind)));
}

void ControlMapperUI::stopListening()
{
    mapper().StopListening();
    ListeningPanel->SetActive(false);
}

void ControlMapperUI::OnLateFrame() { ListeningPanel->SetActive(mapper().IsListening()); }

void ControlMapperUI::OnPointerDown(const PointerEvent& event)
{
    if (event.IsRepeated && event.Button == 0 && mapper().IsListening())
        listen(_row, _listensTo); // anew, so that this press is no answer
    else if (!event.IsMouse() || _listensTo != ControllerKind::Mouse)
        stopListening();
}

void ControlMapperUI::OnResetClicked()
{
    GameUIRoot::Instance()->MessageMenu->Show({.Title = Translated("Are you sure?"),
                                               .Description = Translated("resetControlsQuestion"),
                                               .LeftButtonText = Translated("Yes"),
                                               .RightButtonText = Translated("No"),
                                               .ButtonLayout = MessageMenu::ButtonLayout::EnableDisableButtons,
                                               .OnButtonPressed = {*this, [this](MessageMenu::PressedButton answer)
                                                                   {
                                                                       if (answer == MessageMenu::PressedButton::Enable)
                                                                           mapper().Reset();
                                                                   }}});
}

} // namespace tarnwick
