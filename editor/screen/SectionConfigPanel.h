#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class LevelSection;
class Rectangle;
class Toggle;

/// A line of the list of sections.
class SectionListItem : public Component
{
public:
    Ref<Label> SectionName;
    Ref<Toggle> ShowSectionToggle;
    /// Put the selected objects into the section, and take them out.
    std::vector<Ref<Object>> MultiSelectButtons;

    static void Describe(TypeOf<SectionListItem>& type);

    void Populate(LevelSection& levelSection);

    // Its controls.
    void OnAssignSectionClicked();
    void OnUnassignSectionClicked();
    void OnEditClicked();
    void OnDeleteClicked();
    void OnToggled();
    /// Twice, and the view goes to what the section holds.
    void OnPointerClick();

    void OnDestroyed() override;

private:
    void refreshSelectionButtons();

    Ref<LevelSection> _levelSection;
    bool _isSettingToggle = false, _hasAddedEventListeners = false;
    double _lastClickTime = -1;
};

/// The level's sections: shows and hides them, makes new ones, fills them with what is selected.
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
    void OnDestroyed() override;

private:
    /// What a line shows. While something is moved the level changes all the time, and its sections do not.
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
