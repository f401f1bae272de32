#include "core/CoreTypes.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/PlayAudioOnce.h"
#include "core/foundation/BehaviourManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/QuillfenSplashAnimation.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "core/foundation/TemplateInstantiator.h"
#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "core/input/TweenMover.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "core/input/navigation/ControllerSelectableNavigationSetter.h"
#include "core/input/navigation/GamePadItemScrollSelect.h"
#include "core/input/navigation/InputModeRules.h"
#include "core/input/navigation/SelectOnShow.h"
#include "core/input/navigation/SelectableUI.h"
#include "core/localization/ChangeLanguageButton.h"
#include "core/localization/ChangeLocalizeIfGameVersion.h"
#include "core/localization/GenericKeyboardHint.h"
#include "core/localization/LocalizedDropdown.h"
#include "core/localization/LocalizedUIPositionOffset.h"
#include "core/persistence/DataRepository.h"
#include "core/persistence/UserDataStoreJSON.h"
#include "core/settings/BrassmothQualityLevels.h"
#include "core/settings/SettingsManager.h"
#include "core/util/CacheManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "core/util/PhysicsManager.h"
#include "core/util/PooledTemplateReference.h"

namespace tarnwick
{

void AddCoreTypes(Types& types)
{
    // foundation
    types.Add<BehaviourManager, DelegateScheduler, ErrorManager, ExperimentalBranchManager, GameVersionManager,
              GlobalEventManager, QuillfenSplashAnimation, SceneTransitionManager, SplashScreenFlowManager,
              StaticRoutineRunner, TemplateInstantiator, TimeManager>();
    // audio
    types.Add<AudioLibrary, AudioManager, PlayAudioOnce, WorldAudioSource>();
    // persistence
    types.Add<DataRepository, UserDataStoreJSON>();
    // settings
    types.Add<BrassmothQualityLevels, SettingsManager>();
    // localization
    types.Add<ChangeLanguageButton, ChangeLocalizeIfGameVersion, GenericKeyboardHint, LocalizationManager,
              LocalizedDropdown, LocalizedTextField, LocalizedUIPositionOffset>();
    // input
    types.Add<InputManager, TweenMover>();
    types.Add<ButtonColorsForControllerMode, ControllerActionGlyph, ControllerDropdown, ControllerDropdownItem,
              ControllerSelectableNavigationSetter, GamePadItemScrollSelect, SelectableUI, SelectOnShow,
              ShowIfKeyboardOrController>();
    // util
    types.Add<CacheManager, DestroyPooledAfterWait, PhysicsManager, PooledObject, PooledTemplateReference>();
}

} // namespace tarnwick
