/*
 * Checks an address by its total length, then by its form, then by the length of its parts.
 */
#include "game/platform/orvane/sdk/OrvaneUtilities.h"

#include <regex>

namespace Velmora::Orvane {

bool StringUtilities::IsValidEmail(std::string_view email) {
  constexpr std::size_t EmailMinLength = 7, EmailMaxLength = 130, PrefixMaxLength = 64, DomainMaxLength = 64;
  // It lets neither the prefix nor the domain be empty.
  static const std::regex ValidEmailRegex(
      R"(^[a-zA-Z0-9_+-]+(?:\.[a-zA-Z0-9_+-]+)*@(?:[a-zA-Z0-9-]+\.)+[a-zA-Z]{2,21}$)");
  if (email.size() < EmailMinLength || email.size() > EmailMaxLength) return false;
  if (!std::regex_match(email.begin(), email.end(), ValidEmailRegex)) return false;
  const std::size_t at = email.find('@');
  return at <= PrefixMaxLength && email.substr(at + 1).find('.') <= DomainMaxLength;
}

}  // namespace Velmora::Orvane
