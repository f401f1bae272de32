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
    // Text ids.
    std::string Question;
    std::vector<std::string> DropdownOptions;
    std::string FollowUpQuestion;
    /// The follow-up question is shown if the id of the chosen answer contains one of these. Letter case does not
    /// matter.
    std::vector<std::string> ShowFollowUpIfDropdownContains;

    static void Describe(TypeOf<TitleScreenSurveyData>& type);
    bool ShouldShowFollowUpQuestion(int dropdownIndex) const;
};

/// Asks the player one question, once. Nothing leaves the machine until the player presses the button.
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
    /// Called by the animation clip.
    void OnGoAwayAnimationFinished();

    /// Refreshes the texts, since the language may have changed.
    void OnOpened() override;

private:
    void populateFields(const TitleScreenSurveyData& surveyData);
    int answerIndex() const;

    TitleScreenSurveyData _surveyData;
};

} // namespace tarnwick
