/*
 * Makes random ids and reads ids given as text. Both ways end in one function that puts hyphens
 * into 32 lowercase digits, so results from either can be compared as plain strings.
 */
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include <random>

namespace tarnwick
{

namespace
{

std::string hyphenated(const std::string& digits)
{
    return digits.substr(0, 8) + "-" + digits.substr(8, 4) + "-" + digits.substr(12, 4) + "-" + digits.substr(16, 4) +
           "-" + digits.substr(20);
}

} // namespace

std::string NewGuid()
{
    std::random_device entropy;
    std::string digits;
    for (int i = 0; i < 4; ++i)
        for (uint32_t part = entropy(), j = 0; j < 8; ++j, part >>= 4)
            digits += "0123456789abcdef"[part & 15];
    digits[12] = '4'; // version 4: made of random numbers
    // This digit may only be 8, 9, a or b. The character's code picks one: 'f' is 0x66, its low
    // two bits are 2, so it becomes 'a'.
    digits[16] = "89ab"[digits[16] & 3];
    return hyphenated(digits);
}

std::string ReadGuid(std::string_view text)
{
    std::string read = LowerCase(Trim(text));
    if (read.size() > 2 && ((read.front() == '{' && read.back() == '}') || (read.front() == '(' && read.back() == ')')))
        read = read.substr(1, read.size() - 2);
    std::string digits = Replace(read, "-", "");
    bool sound = digits.size() == 32 && digits.find_first_not_of("0123456789abcdef") == digits.npos;
    // Hyphens must be absent or exactly where the standard form has them; 32 digits with a
    // misplaced hyphen give an empty string.
    return sound && (read == digits || read == hyphenated(digits)) ? hyphenated(digits) : std::string();
}

} // namespace tarnwick
