#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class LevelSection;
class Rectangle;
class Toggle;

/// A row in the list of sections.
class SectionListItem : public Component
{
public:
    Ref<Label> SectionName;
    Ref<Toggle> ShowSectionToggle;
    /// Buttons that add the selected objects to the section, or remove them from it.
    std::vector<Ref<Object>> MultiSelectButtons;

    static void Describe(TypeOf<SectionListItem>& type);

    void Populate(LevelSection& levelSection);

    // Its controls.
    void OnAssignSectionClicked();
    void OnUnassignSectionClicked();
    void OnEditClicked();
    void OnDeleteClicked();
    void OnToggled();
    /// A double click moves the view to the section's objects.
    void OnPointerClick();

private:
    void refreshSelectionButtons();

    Ref<LevelSection> _levelSection;
    bool _isSettingToggle = false, _hasAddedEventListeners = false;
    double _lastClickTime = -1;
};

/// The level's sections. Shows and hides them, creates new ones, and adds the selected objects to them.
class SectionConfigPanel : public GamePanel
{
public:
    Ref<SectionListItem> SectionListItemTemplate;
    Ref<Rectangle> SectionListContainer;
    Ref<Toggle> ShowAll;

    static void Describe(TypeOf<SectionConfigPanel>& type);

    void TogglePanel();
    void HidePanel() { Hide(); }
    void ShowAllToggled();
    void AddSection();
    void RefreshContents();

    void OnStarted() override;
    void OnLateFrame() override;

private:
    /// The content of a row. It is compared before rebuilding, because moving an object changes the level constantly
    /// without changing its sections.
    struct Line
    {
        Ref<LevelSection> Section;
        std::string Name;
        bool IsShown = false;
        bool operator==(const Line&) const = default;
    };
    static std::vector<Line> linesOfLevel();
    void onLevelChanged() { _hasLevelChanged = true; }

    std::vector<Line> _lines;
    bool _hasLevelChanged = false, _isSettingToggle = false;
};

} // namespace tarnwick
