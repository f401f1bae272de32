/*
 * Replaces outdated parts of texts and remembers the answers. On a cache miss the entries are
 * tried in order until one changes the text. Unchanged texts are remembered too, so they do not
 * cost another search.
 */
#include "core/util/SubstringReplacementsSet.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
constexpr size_t mostAnswersKept = 1000;
}

void StringReplacementData::Describe(TypeOf<StringReplacementData>& type)
{
    type.Field("FindSubstring", &StringReplacementData::FindSubstring);
    type.Field("ReplaceWith", &StringReplacementData::ReplaceWith);
}

void SubstringReplacementsSet::Describe(TypeOf<SubstringReplacementsSet>& type)
{
    type.Field("Entries", &SubstringReplacementsSet::Entries);
}

const std::string& SubstringReplacementsSet::ReplaceFirstCached(const std::string& stringToFix)
{
    // Clearing also invalidates the references returned by earlier calls, so a caller that keeps a
    // result for longer must copy it.
    if (_replacementCache.size() >= mostAnswersKept) // texts can come from other players
        _replacementCache.clear();
    // The text itself is the initial answer and stays so if no entry changes it.
    auto [answer, isNew] = _replacementCache.try_emplace(stringToFix, stringToFix);
    if (isNew)
        for (const StringReplacementData& entry : Entries)
            if (std::string changed = Replace(stringToFix, entry.FindSubstring, entry.ReplaceWith);
                changed != stringToFix)
            {
                answer->second = std::move(changed);
                break;
            }
    return answer->second;
}

} // namespace tarnwick
