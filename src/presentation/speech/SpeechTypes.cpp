/*
 * Passes the speech types to the given registry through a single function, which keeps no state of
 * its own. The managers are in the first group, the animators in the second, and the subtitle
 * field is in the last.
 */
#include "presentation/speech/SpeechTypes.h"
#include "presentation/speech/CommentatorAnimator.h"
#include "presentation/speech/DynamicCommentaryManager.h"
#include "presentation/speech/EnemySpeaker.h"
#include "presentation/speech/PlaySpeechSequence.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "presentation/speech/SpeakerHelpers.h"
#include "presentation/speech/SpeechAnimators.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "presentation/speech/SubtitleTextField.h"

namespace tarnwick
{

// The types are template arguments, so a new one needs both a place in one of these lists and an
// include that declares it.
void AddSpeechTypes(Types& types)
{
    types.Add<SpeechAudioManager, RealtimeSpeechManager, RealtimeSpeechController, RealtimeSubtitleLabel,
              DynamicCommentaryManager, EnemySpeechManager, EnemySpeaker, PlaySpeechSequence>();
    types.Add<CommentatorAnimator, CommentatorJawAnimator, PulseMaterialEmissionSpeechAnimator,
              CubelithGlowSpeechAnimator, ImageColorSpeechAnimator, OverrideSpeechAnimator>();
    types.Add<SubtitleTextField, SpeakerMaterialSwapper, ShowWhenSpeakerActive, CommentatorsLookAtPlayerSetter,
              ZerozevidizoDeskSetter>();
}

} // namespace tarnwick
