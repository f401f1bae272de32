#include "ui/story/Chapter4BluescreenMessageUI.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/input/InputManager.h"
#include "engine/ui/Button.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void Chapter4BluescreenMessageUI::Describe(TypeOf<Chapter4BluescreenMessageUI>& type)
{
    type.Base<GamePanel>();
    type.Method("OnContinueButtonClicked", &Chapter4BluescreenMessageUI::OnContinueButtonClicked);
}

void Chapter4BluescreenMessageUI::Show(const Callback<>& completeCallback)
{
    GameUIRoot& root = *GameUIRoot::Instance();
    root.SetEscMenuDisabled(true);
    Self().SetActive(true);
    if (InputManager* input = InputManager::Instance())
        input->SetControllerSelectTargetDelayed(&FindBelow<Button>()->Self());
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->HackingIntro);
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter4MessageMusic);
    _completeCallback = completeCallback;
}

void Chapter4BluescreenMessageUI::OnContinueButtonClicked()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    Hide();
    std::exchange(_completeCallback, {})();
    root.SetEscMenuDisabled(false);
}

} // namespace tarnwick
