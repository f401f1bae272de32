/*
 * Connects the inspector's colour rows with the editor's single colour picker. LevelEditorUI holds
 * the picker, which can outlive the row that opened it: a new row whose value matches the names
 * kept in the picker attaches itself. Changes go from the picker to its Owner, which stores the
 * colour and reports it. Without an Owner they are ignored.
 */
#include "editor/inspector/CustomInspectorColorField.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorUI.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourPicker.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

namespace
{
// Null if there is no editor screen or no open picker.
ColorPickerPopup* popup()
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    return screen ? screen->ColorPickerPopup.Get() : nullptr;
}
} // namespace

void ColorPickerPopup::Describe(TypeOf<ColorPickerPopup>& type)
{
    type.Field("Title", &ColorPickerPopup::Title);
    type.Field("CloseButton", &ColorPickerPopup::CloseButton);
}

void ColorPickerPopup::OnCreated()
{
    CloseButton->Clicked.Add({*this, [] { CustomInspectorColorField::HideColorPicker(); }});
    Self().FindBelow<ColourPicker>()->Changed.Add({*this, [this](const Colour& color)
                                                   {
                                                       if (Owner)
                                                           Owner->OnColorChanged(color);
                                                   }});
}

void CustomInspectorColorField::Describe(TypeOf<CustomInspectorColorField>& type)
{
    type.Base<InspectorField>();
    type.Field("ColorPreviewBox", &CustomInspectorColorField::ColorPreviewBox);
    type.Field("ColorPickerTemplate", &CustomInspectorColorField::ColorPickerTemplate);
    type.Method("OnColorClicked", &CustomInspectorColorField::OnColorClicked);
}

void CustomInspectorColorField::Initialize(std::shared_ptr<CustomInspectorValue> value)
{
    _customInspectorColorValue = std::dynamic_pointer_cast<CustomInspectorColorValue>(value);
    showNameOf(*value);
    ColorPreviewBox->Tint = _customInspectorColorValue->Value.WithAlpha(1);
    if (const ColorPickerPopup* open = popup(); open && value->IsAt(open->ClassName, open->FieldName))
        AttachToColorPicker();
}

void CustomInspectorColorField::OnColorClicked()
{
    // Closes the picker of whichever row had it, since the screen holds only one.
    HideColorPicker();
    LevelEditorUI& screen = *LevelEditorUI::Instance();
    ColorPickerPopup& opened =
        App::Current().World.Instantiate(*ColorPickerTemplate, Placement(screen.ColorPickerHolder->Self()));
    screen.ColorPickerPopup = opened;
    opened.Title->Text = Label->Text;
    opened.ClassName = _customInspectorColorValue->ClassName;
    opened.FieldName = _customInspectorColorValue->FieldName;

    // Place the picker at the height of this row, as far as there is room.
    Rectangle& frame = *opened.Find<Rectangle>();
    const float lowest = screen.ColorPickerHolder->Position().Y - screen.ColorPickerHolder->Height() + frame.Height();
    const float highest = screen.ColorPickerHolder->Position().Y;
    const float wanted = Find<Rectangle>()->Position().Y + frame.Height() / 2;
    // With the holder at 900 and 800 high, and a picker 300 high, the top edge may lie between 400
    // and 900. A row at 700 wants 850, which gives an offset of -50. A row at 100 wants 250 but
    // gets 400, an offset of -500. If the picker is taller than the holder, the upper limit wins.
    frame.SetAnchoredPosition({0, std::min(std::max(wanted, lowest), highest) - highest});
    AttachToColorPicker();
}

void CustomInspectorColorField::AttachToColorPicker()
{
    ColorPickerPopup& open = *popup();
    open.Owner = nullptr; // so that this change of the picker does not count as the player's
    GetColorPicker()->SetValue(_customInspectorColorValue->Value);
    open.Owner = *this;
}

void CustomInspectorColorField::DetachFromPicker()
{
    // Another row may have taken over the picker in the meantime, and its ownership must stay.
    if (ColorPickerPopup* open = popup(); open && open->Owner == *this)
        open->Owner = nullptr;
}

void CustomInspectorColorField::OnColorChanged(const Colour& color)
{
    ColorPreviewBox->Tint = color.WithAlpha(1);
    // Keeps the value alive in case the events in tellChanged() lead to this row being removed.
    const std::shared_ptr<CustomInspectorColorValue> value = _customInspectorColorValue;
    // The stored colour is as opaque as the preview: an alpha of 0.3 from the picker becomes 1.
    value->SetValue(ColorPreviewBox->Tint);
    tellChanged(*value);
}

ColourPicker* CustomInspectorColorField::GetColorPicker()
{
    const ColorPickerPopup* open = popup();
    return open ? open->Self().FindBelow<ColourPicker>() : nullptr;
}

void CustomInspectorColorField::HideColorPicker()
{
    if (ColorPickerPopup* open = popup())
    {
        // Cleared first, so that popup() no longer finds the picker while it is being destroyed.
        LevelEditorUI::Instance()->ColorPickerPopup = nullptr;
        open->Self().Destroy();
    }
}

bool CustomInspectorColorField::IsColorPickerWithoutOwner() { return popup() && !popup()->Owner; }

} // namespace tarnwick
