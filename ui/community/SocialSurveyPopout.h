#pragma once
#include "ui/community/SocialTabPopout.h"

namespace tarnwick
{

class Button;
class Dropdown;
class Label;
class TextInput;

struct TitleScreenSurveyData
{
    std::string SurveyID;
    // Ids of texts.
    std::string Question;
    std::vector<std::string> DropdownOptions;
    std::string FollowUpQuestion;
    /// Parts of such ids, in any letter case.
    std::vector<std::string> ShowFollowUpIfDropdownContains;

    static void Describe(TypeOf<TitleScreenSurveyData>& type);
    bool ShouldShowFollowUpQuestion(int dropdownIndex) const;
};

/// Asks the player one question, once. Nothing leaves the machine before he presses the button.
class SocialSurveyPopout : public SocialTabPopout
{
public:
    TitleScreenSurveyData StandardSurvey;
    Ref<Dropdown> SurveyOptionsDropdown;
    Ref<Object> FollowUpContainer;
    Ref<TextInput> FollowUpInput;
    Ref<Label> FollowUpLabel, QuestionLabel;
    Ref<Object> QuestionsContainer, SurveySentObject;
    Ref<Button> SubmitButton;

    static void Describe(TypeOf<SocialSurveyPopout>& type);

    void Initialize(SocialTabButton& button) override;
    bool HasContent() const override;
    bool IsNews() const override { return false; }

    void OnDropdownValueSelected();
    void OnSubmitButtonClicked();
    /// Called by the clip.
    void OnGoAwayAnimationFinished();

    /// The language may be another one by now.
    void OnOpened() override;

private:
    void populateFields(const TitleScreenSurveyData& surveyData);
    int answerIndex() const;

    TitleScreenSurveyData _surveyData;
};

} // namespace tarnwick
