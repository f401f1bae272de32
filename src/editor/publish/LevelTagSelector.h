#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class LevelTagCategoryList;
class LevelTagSelector;
struct LevelDialogueTagCollection;

class LevelTagButton final : public Component
{
public:
    Ref<Label> TagLabel;

    static void Describe(TypeOf<LevelTagButton>& type);
    void Initialize(const std::string& tag, LevelTagCategoryList& ownerCategoryList);
    void OnButtonClicked();

private:
    std::string _tag;
    Ref<LevelTagCategoryList> _owner;
};

/// The name of a subject, with its tags below it.
class LevelTagCategoryList final : public Component
{
public:
    Ref<LevelTagButton> TagButtonTemplate;
    Ref<Object> TagContainer;
    Ref<Label> CategoryNameLabel;

    static void Describe(TypeOf<LevelTagCategoryList>& type);
    void Initialize(const LevelDialogueTagCollection& levelDialogueTagCollection, LevelTagSelector& ownerSelector);
    void OnTagSelected(const std::string& tag);

private:
    Ref<LevelTagSelector> _ownerSelector;
};

/// Lets authors choose a tag that describes the level. The commentators use it to introduce the level.
class LevelTagSelector final : public GamePanel
{
public:
    Ref<LevelTagCategoryList> LevelTagCategoryListTemplate;
    Ref<Object> CategoryContainer;

    static void Describe(TypeOf<LevelTagSelector>& type);
    /// The tag in the player's language, or "---" if there is none.
    static std::string ShownTag(const std::string& tag);

    /// The callback is not called if the panel is closed without a choice.
    void Show(Callback<const std::string&> selectedCallback);
    void OnlevelTagSelected(const std::string& tag);

private:
    Callback<const std::string&> _selectedCallback;
};

} // namespace tarnwick
