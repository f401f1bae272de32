#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct StringReplacementData
{
    std::string FindSubstring;
    std::string ReplaceWith;

    static void Describe(TypeOf<StringReplacementData>& type);
};

/// Corrects outdated names: the first entry that changes a text decides.
class SubstringReplacementsSet
{
public:
    std::vector<StringReplacementData> Entries;

    static void Describe(TypeOf<SubstringReplacementsSet>& type);

    /// Remembers every answer; entries are not to change any more after the first question.
    const std::string& ReplaceFirstCached(const std::string& stringToFix);

private:
    std::unordered_map<std::string, std::string> _replacementCache;
};

} // namespace tarnwick
