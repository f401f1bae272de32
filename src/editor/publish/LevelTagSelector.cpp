#include "editor/publish/LevelTagSelector.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorDialogueManager.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void LevelTagButton::Describe(TypeOf<LevelTagButton>& type)
{
    type.Field("TagLabel", &LevelTagButton::TagLabel);
    type.Method("OnButtonClicked", &LevelTagButton::OnButtonClicked);
}

void LevelTagButton::Initialize(const std::string& tag, LevelTagCategoryList& ownerCategoryList)
{
    TagLabel->SetText(LevelTagSelector::ShownTag(tag));
    _tag = tag;
    _owner = ownerCategoryList;
}

void LevelTagButton::OnButtonClicked() { _owner->OnTagSelected(_tag); }

void LevelTagCategoryList::Describe(TypeOf<LevelTagCategoryList>& type)
{
    type.Field("TagButtonTemplate", &LevelTagCategoryList::TagButtonTemplate);
    type.Field("TagContainer", &LevelTagCategoryList::TagContainer);
    type.Field("CategoryNameLabel", &LevelTagCategoryList::CategoryNameLabel);
}

void LevelTagCategoryList::Initialize(const LevelDialogueTagCollection& levelDialogueTagCollection,
                                      LevelTagSelector& ownerSelector)
{
    _ownerSelector = ownerSelector;
    CategoryNameLabel->SetText(LevelTagSelector::ShownTag(levelDialogueTagCollection.CollectionName));
    for (const std::string& tag : levelDialogueTagCollection.Tags)
        App::Current().World.Instantiate(*TagButtonTemplate, *TagContainer).Initialize(tag, *this);
}

void LevelTagCategoryList::OnTagSelected(const std::string& tag) { _ownerSelector->OnlevelTagSelected(tag); }

void LevelTagSelector::Describe(TypeOf<LevelTagSelector>& type)
{
    type.Base<GamePanel>();
    type.Field("LevelTagCategoryListTemplate", &LevelTagSelector::LevelTagCategoryListTemplate);
    type.Field("CategoryContainer", &LevelTagSelector::CategoryContainer);
}

std::string LevelTagSelector::ShownTag(const std::string& tag)
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string id = "levelTag" + tag;
    return tag.empty() ? "---" : texts.HasTranslatedString(id) ? texts.GetTranslatedString(id) : tag;
}

void LevelTagSelector::Show(Callback<const std::string&> selectedCallback)
{
    Self().SetActive(true);
    CategoryContainer->DestroyChildren();
    for (const auto& collection : LevelEditorDialogueManager::Instance()->GetLevelDialogueTagCollections())
        App::Current()
            .World.Instantiate(*LevelTagCategoryListTemplate, *CategoryContainer)
            .Initialize(collection, *this);
    _selectedCallback = std::move(selectedCallback);
}

void LevelTagSelector::OnlevelTagSelected(const std::string& tag)
{
    std::exchange(_selectedCallback, {})(tag);
    Hide();
}

} // namespace tarnwick
