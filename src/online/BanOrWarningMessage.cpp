/*
 * Turns the fields of a ban or warning into a title and a message in the player's language.
 * Describe gives the fields their names in records, so that ReadRecord can fill a message before
 * it is translated. The two text getters need a LocalizationManager and change nothing in the
 * message.
 */
#include "online/BanOrWarningMessage.h"
#include "core/foundation/GameVersionManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Calendar.h"
#include "engine/base/Text.h"

namespace tarnwick
{

void BanOrWarningMessage::Describe(TypeOf<BanOrWarningMessage>& type)
{
    using T = BanOrWarningMessage;
    type.Field("IsWarning", &T::IsWarning);
    type.Field("PlayerAction", &T::PlayerAction);
    type.Field("GameMode", &T::GameMode);
    type.Field("MessageID", &T::MessageID);
    type.Field("NumDays", &T::NumDays);
    type.Field("BanDateTime", &T::BanDateTime);
}

std::string BanOrWarningMessage::GetTranslatedTitle() const
{
    return LocalizationManager::Instance()->GetTranslatedString(IsWarning ? "banWarningTitle"
                                                                          : "Banned from Multiplayer!");
}

// The text's id depends first on the kind of message and then on whether there is a reason. With 7
// days and no reason it is "temporaryBanMessageGeneric"; with 0 days and no reason,
// "bannedMessageGeneric".
std::string BanOrWarningMessage::GetTranslatedBanMessage() const
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    const std::string reason =
        texts.HasTranslatedString(PlayerAction) ? texts.GetTranslatedString(PlayerAction) : PlayerAction;
    const bool hasReason = !PlayerAction.empty();
    const std::string id = IsWarning      ? "banWarningMessage"
                           : NumDays != 0 ? "temporaryBanMessage"
                           : hasReason    ? "permanentBanMessage"
                                          : "bannedMessage";
    const std::string format = texts.GetTranslatedString(hasReason ? id : id + "Generic");
    // An unreadable date becomes time 0 instead of stopping the message.
    return Format(format, reason, texts.GetTranslatedString("gameMode_" + EnumName(GameMode)), NumDays,
                  LongDate(ToLocalTime(ReadTime(BanDateTime).value_or(0)), texts.GetCurrentLanguageCode()));
}

bool BanOrWarningMessage::ShouldShowRules() const
{
    return !GameVersionManager::IsConsoleBuild() && (IsWarning || NumDays > 0);
}

} // namespace tarnwick
