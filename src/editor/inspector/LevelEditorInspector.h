#pragma once
#include "editor/inspector/InspectorFields.h"

namespace tarnwick
{

class CustomInspectorColorField;
class InspectorVector3Panel;
class Rectangle;
class ScrollView;

/// Shows the selected object of the level, if only one is selected: its name, its position, and a row for each of its
/// values and methods. Its height fits the content, and it scrolls if the screen is too small.
class LevelEditorInspector final : public Component
{
public:
    Ref<Label> NameLabel;
    Ref<InspectorVector3Panel> PositionPanel, RotationPanel, ScalePanel;
    /// Contains the whole inspector.
    Ref<ScrollView> CustomValuesScrollRect;
    /// Parent of the rows, below the name and the panels. Empty while nothing is selected.
    Ref<Object> CustomFieldContainer;

    // Templates of the rows.
    Ref<CustomInspectorInputField> CustomFieldEditorTemplate, CustomFieldEditorStringInputTemplate;
    Ref<CustomInspectorDropdownField> CustomFieldEditorDropdownTemplate;
    Ref<CustomInspectorCheckBox> CustomFieldCheckBoxTemplate;
    Ref<CustomInspectorStringToggleListDisplay> CustomFieldStringToggleListTemplate;
    Ref<CustomInspectorColorField> CustomFieldColorTemplate;
    Ref<CustomInspectorMethodCalledFromAnimationDropdown> CustomInspectorMethodCalledFromAnimationDropdownTemplate;
    Ref<CustomInspectorDescriptionBox> CustomInspectorDescriptionBoxTemplate;
    Ref<LevelEditorMethodButton> MethodButtonTemplate;

    static void Describe(TypeOf<LevelEditorInspector>& type);
    void OnCreated() override;
    void OnFrame() override;

private:
    void refreshVisibility();
    void showTransforms(ObjectPlacedInLevel& placed);
    void showValues(ObjectPlacedInLevel& placed);
    void removeLines();
    void renderCustomInspectorValue(const std::shared_ptr<CustomInspectorValue>& value);
    void refreshClampedHeightOfInspector();

    /// The object that the rows belong to.
    Ref<ObjectPlacedInLevel> _shown;
    bool _wasCustomRotationAllowedLastFrame = false;
};

} // namespace tarnwick
