#include "ui/story/CreditsCrawlAnimation.h"

#include "ai/HumanFactsManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
constexpr int attackAction = 2, jumpAction = 4;
constexpr float fastFactor = 5, secondsUntilGameStops = 3, secondsUntilNamesAreRead = 4;

float now() { return static_cast<float>(Time().UnscaledNow); }
} // namespace

void CreditsCrawlAnimation::Describe(TypeOf<CreditsCrawlAnimation>& type)
{
    using T = CreditsCrawlAnimation;
    type.Base<GamePanel>();
    type.Field("StartY", &T::StartY);
    type.Field("ShowExitAtY", &T::ShowExitAtY);
    type.Field("StopScrollingAtY", &T::StopScrollingAtY);
    type.Field("ScrollSpeed", &T::ScrollSpeed);
    type.Field("ScrollView", &T::ScrollView);
    type.Field("ExitButtonAnimator", &T::ExitButtonAnimator);
    type.Field("FastForwardButton", &T::FastForwardButton);
    type.Field("ExitButton", &T::ExitButton);
    type.Field("FadeInTime", &T::FadeInTime).AtLeast(0);
    type.Field("HomecomerColumns", &T::HomecomerColumns);
    type.Field("HomecomersInColumn", &T::HomecomersInColumn).AtLeast(0);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
}

void CreditsCrawlAnimation::Show()
{
    Self().SetActive(true);
    _isExiting = _isShowingExitButton = false;
    _isShowing = true;
    ExitButtonAnimator->Play("Idle");
    ScrollView->SetAnchoredPosition({0, StartY});
    listHomecomers();
    if (GameModeManager::IsOnTitleScreen())
    {
        LevelManager::Instance()->CleanUpLevelThisFrame();
        AudioManager::Instance()->StopMusic();
        AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->C5_CreditsMusic);
    }
    _creditsShownStartTime = now();
    _nextNameTime = now() + secondsUntilNamesAreRead;
}

/// The two humans who made it possible come first.
void CreditsCrawlAnimation::listHomecomers()
{
    const MetagameProgressManager& story = *MetagameProgressManager::Instance();
    std::vector<HumanFactSet> humans;
    for (const EscapedHumanData* escaped : {&story.GetFirstEscapedHumanData(), &story.GetSecondEscapedHumanData()})
        if (escaped->HumanFacts.Age > 0)
            humans.push_back(escaped->HumanFacts);
    _names.clear();
    _nextName = 0;
    for (const Ref<Label>& column : HomecomerColumns)
        column->Text.clear();
    const size_t columns = HomecomerColumns.size(), count = columns * static_cast<size_t>(HomecomersInColumn);
    while (humans.size() < count)
        humans.push_back(HumanFactsManager::Instance()->GetRandomFactSet());
    for (size_t i = 0; i < count; ++i)
    {
        HomecomerColumns[i % columns]->Text += humans[i].GetFullName() + "\n";
        _names.push_back(humans[i].FirstName);
        _names.push_back(humans[i].LastName);
    }
}

void CreditsCrawlAnimation::readOutNames()
{
    if (_names.empty() || now() < _nextNameTime)
        return;
    const std::string clip = SpeechAudioManager::NAME_PREFIX + _names[_nextName];
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.PlayOneOffAudioClip(clip, SpeakerNames::NameAnnouncer, 0, {}, 0);
    const bool isFirstName = _nextName % 2 == 0;
    _nextNameTime = now() + std::max(0.0f, speech.GetPlayTimeOfSentence(clip, 0)) + (isFirstName ? -0.1f : 0.7f);
    _nextName = (_nextName + 1) % _names.size();
}

void CreditsCrawlAnimation::OnFrame()
{
    if (!_isShowing)
        return;
    readOutNames();
    if (now() < _creditsShownStartTime + FadeInTime)
        return;
    TimeManager& time = *TimeManager::Instance();
    if (now() > _creditsShownStartTime + secondsUntilGameStops && time.GetBaseTimeScale() > 0)
        time.SetBaseTimeScale(0);
    FastForwardButton->SetActive(false);
    if (ScrollView->AnchoredPosition().Y > StopScrollingAtY)
        return;
    const Input& input = App::Current().Get<Input>();
    const bool isTouched = !input.Touches().empty(); // touch players have no key to leave with
    if (isTouched)
        showExitButton();
    const InputPlayer& player = App::Current().Get<Input>().Player();
    const bool isFast = isTouched || player.IsHeld(attackAction) || player.IsHeld(jumpAction);
    FastForwardButton->SetActive(isFast);
    ScrollView->SetAnchoredPosition(ScrollView->AnchoredPosition() +
                                    ScrollSpeed * ((isFast ? fastFactor : 1) * Time().UnscaledDelta));
    if (ScrollView->AnchoredPosition().Y > ShowExitAtY)
        showExitButton();
}

void CreditsCrawlAnimation::showExitButton()
{
    if (std::exchange(_isShowingExitButton, true))
        return;
    ExitButtonAnimator->Play("Show");
    FocusOn(ExitButton);
}

void CreditsCrawlAnimation::OnExitButtonClicked()
{
    if (std::exchange(_isExiting, true))
        return;
    PlayMenuSound("MascotVoteUp");
    Start(exitSoon());
}

Routine CreditsCrawlAnimation::exitSoon()
{
    co_await RealSeconds(1);
    exit();
}

void CreditsCrawlAnimation::exit()
{
    if (GameModeManager::IsOnTitleScreen())
        Hide();
    else
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void CreditsCrawlAnimation::OnEscOrCancelButtonClicked()
{
    if (GameModeManager::IsOnTitleScreen())
        Hide();
    else
        showExitButton();
}

void CreditsCrawlAnimation::Hide()
{
    Self().SetActive(false);
    if (!std::exchange(_isShowing, false))
        return;
    TimeManager::Instance()->SetBaseTimeScale(1);
    if (!GameModeManager::IsOnTitleScreen())
        return;
    GameFlowManager& game = *GameFlowManager::Instance();
    game.SwapOutTitleScreenLevel();
    AudioManager::Instance()->FadeOutMusic(2, game.TitleScreenMusic);
}

} // namespace tarnwick
