#pragma once
#include "editor/inspector/InspectorFields.h"

namespace tarnwick
{

class Button;
class ColourPicker;
class CustomInspectorColorField;

/// The editor's colour picker. Only one can be open, and it belongs to a row of the inspector.
class ColorPickerPopup final : public Component
{
public:
    Ref<Label> Title;
    Ref<Button> CloseButton;
    /// Null while the inspector recreates its rows.
    Ref<CustomInspectorColorField> Owner;
    /// The names of the edited value. If another object is selected, its row with the same names takes over the picker.
    std::string ClassName, FieldName;

    static void Describe(TypeOf<ColorPickerPopup>& type);
    void OnCreated() override;
};

/// A row with a colour, which opens the colour picker.
class CustomInspectorColorField final : public InspectorField
{
public:
    Ref<Image> ColorPreviewBox;
    Ref<ColorPickerPopup> ColorPickerTemplate;

    static void Describe(TypeOf<CustomInspectorColorField>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnColorClicked();
    void AttachToColorPicker();
    void DetachFromPicker();
    void OnColorChanged(const Colour& color);

    static bool ColorPickerPopupExists() { return GetColorPicker(); }
    /// Null if none is open.
    static ColourPicker* GetColorPicker();
    static void HideColorPicker();
    /// True if the picker is open but its row has been removed.
    static bool IsColorPickerWithoutOwner();

private:
    std::shared_ptr<CustomInspectorColorValue> _customInspectorColorValue;
};

} // namespace tarnwick
