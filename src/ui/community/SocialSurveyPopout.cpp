/*
 * Runs a one-question survey in a tab of the community row. Initialize asks for the tab to be
 * shown first, or hides it if the survey was completed, and fills the fields. Choosing an answer
 * decides whether the follow-up question appears and whether the button works. Submitting logs the
 * answer, marks the survey as completed and plays an animation, at whose end the popout and its
 * tab disappear.
 */
#include "ui/community/SocialSurveyPopout.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "ui/AnalyticsManager.h"
#include "ui/community/SocialTabButton.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TitleScreenSurveyData::Describe(TypeOf<TitleScreenSurveyData>& type)
{
    using T = TitleScreenSurveyData;
    type.Field("SurveyID", &T::SurveyID);
    type.Field("Question", &T::Question);
    type.Field("DropdownOptions", &T::DropdownOptions);
    type.Field("FollowUpQuestion", &T::FollowUpQuestion);
    type.Field("ShowFollowUpIfDropdownContains", &T::ShowFollowUpIfDropdownContains);
}

bool TitleScreenSurveyData::ShouldShowFollowUpQuestion(int dropdownIndex) const
{
    // The placeholder row arrives here as -1 and has no follow-up.
    if (dropdownIndex < 0 || dropdownIndex >= static_cast<int>(DropdownOptions.size()))
        return false;
    // The match is made on the text id, not on the translated text, so it works the same in each
    // language. With a part "Friend", an id "survey_friends" matches.
    const std::string answer = LowerCase(DropdownOptions[static_cast<size_t>(dropdownIndex)]);
    return std::ranges::any_of(ShowFollowUpIfDropdownContains, [&](const std::string& part)
                               { return answer.find(LowerCase(part)) != std::string::npos; });
}

void SocialSurveyPopout::Describe(TypeOf<SocialSurveyPopout>& type)
{
    using T = SocialSurveyPopout;
    type.Base<SocialTabPopout>();
    type.Field("StandardSurvey", &T::StandardSurvey);
    type.Field("SurveyOptionsDropdown", &T::SurveyOptionsDropdown);
    type.Field("FollowUpContainer", &T::FollowUpContainer);
    type.Field("FollowUpInput", &T::FollowUpInput);
    type.Field("FollowUpLabel", &T::FollowUpLabel);
    type.Field("QuestionLabel", &T::QuestionLabel);
    type.Field("QuestionsContainer", &T::QuestionsContainer);
    type.Field("SurveySentObject", &T::SurveySentObject);
    type.Field("SubmitButton", &T::SubmitButton);
    type.Method("OnDropdownValueSelected", &T::OnDropdownValueSelected);
    type.Method("OnSubmitButtonClicked", &T::OnSubmitButtonClicked);
    type.Method("OnGoAwayAnimationFinished", &T::OnGoAwayAnimationFinished).ClipsMayCall();
}

bool SocialSurveyPopout::HasContent() const { return !SettingsManager::Instance()->HasCompletedAttributionSurvey(); }

void SocialSurveyPopout::Initialize(SocialTabButton& button)
{
    SocialTabPopout::Initialize(button);
    if (HasContent())
        button.SetWantsToBeShownFirst();
    else
        button.Hide();
    populateFields(StandardSurvey);
}

void SocialSurveyPopout::populateFields(const TitleScreenSurveyData& surveyData)
{
    _surveyData = surveyData;
    QuestionLabel->Text = Translated(surveyData.Question);
    SubmitButton->Interactable = false;
    Dropdown& answers = *SurveyOptionsDropdown;
    answers.SetValue(0);
    // Row 0 is a prompt and not an answer, which is why answerIndex subtracts one.
    answers.Options = {{.Text = "Please Select"}};
    for (const std::string& answer : surveyData.DropdownOptions)
        answers.Options.push_back({.Text = answer});
    // Translates the whole list, prompt included, so it must run after the last option is added.
    // The ids stay available in _surveyData for logging and for the follow-up check.
    answers.Options = LocalizationManager::Instance()->GetTranslatedOptionData(answers);
    answers.RefreshShownValue();
    FollowUpContainer->SetActive(false);
    SurveySentObject->SetActive(false);
    QuestionsContainer->SetActive(true);
}

void SocialSurveyPopout::OnOpened()
{
    // Refilling resets the dropdown and brings the questions back, so it is done only while no
    // answer is chosen. Otherwise reopening would discard the player's choice or replace the
    // message shown after sending.
    if (!_surveyData.Question.empty() && answerIndex() < 0)
        populateFields(StandardSurvey);
}

// Turns a dropdown row into an index into DropdownOptions: row 0, the prompt, gives -1 and row 3
// gives 2.
int SocialSurveyPopout::answerIndex() const { return SurveyOptionsDropdown->Value() - 1; }

void SocialSurveyPopout::OnDropdownValueSelected()
{
    const bool asksOn = _surveyData.ShouldShowFollowUpQuestion(answerIndex());
    if (asksOn)
        FollowUpLabel->Text = Translated(_surveyData.FollowUpQuestion);
    FollowUpContainer->SetActive(asksOn);
    // Keeps the button disabled on the prompt, since submitting needs a valid answer index.
    SubmitButton->Interactable = answerIndex() >= 0;
}

void SocialSurveyPopout::OnSubmitButtonClicked()
{
    // The answer is logged as its text id, independent of the player's language. An index of -1
    // would become a huge size_t and make at() throw; the disabled button is what keeps that from
    // happening.
    AnalyticsManager::Instance()->LogTitleScreenSurveyEvent(
        "Survey_" + _surveyData.SurveyID, _surveyData.DropdownOptions.at(static_cast<size_t>(answerIndex())),
        FollowUpInput->Text());
    QuestionsContainer->SetActive(false);
    SurveySentObject->SetActive(true);
    Find<Animator>()->Play("GoAway");
    PlayMenuSound("MascotVoteUp");
    PlayMenuSound("MascotVoteUpZap");
    // From here on HasContent returns false, so the next Initialize hides the tab.
    SettingsManager::Instance()->MarkAttributionSurveyCompleted();
}

void SocialSurveyPopout::OnGoAwayAnimationFinished()
{
    Hide();
    _tabButton->Hide();
}

} // namespace tarnwick
