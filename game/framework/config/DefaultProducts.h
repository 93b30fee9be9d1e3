#pragma once
#include <string_view>

#include "engine/value/Decimal.h"

namespace Velmora {

/// What the store offers until the server has sent its own list.
struct DefaultProduct {
  /// Behind the game's own id. Its first part tells what it is: chips, a starter pack, a challenge to skip.
  std::string_view shortId;
  int creditsTotal, baseCredits, bonusCreditsPercent;
  /// As the server numbers them: 1 is the most popular, 2 the best value.
  int decorationType;
  Decimal usdAmount, price, usdOriginalValue;
};

inline constexpr DefaultProduct IAP_PRODUCTS_DEFAULT[] = {
    {"credit.9", 80000, 60000, 0, 2, 59.99_dec, 59.99_dec, 59.99_dec},
    {"credit.8", 2000, 2000, 0, 2, 2.99_dec, 2.99_dec, 2.99_dec},
    {"credit.6", 200000, 100000, 100, 2, 99.99_dec, 99.99_dec, 99.99_dec},
    {"credit.5", 60000, 40000, 50, 0, 39.99_dec, 39.99_dec, 39.99_dec},
    {"credit.4", 25000, 20000, 25, 1, 19.99_dec, 19.99_dec, 19.99_dec},
    {"credit.3", 10000, 10000, 10, 0, 9.96_dec, 9.99_dec, 9.99_dec},
    {"credit.2", 5000, 5000, 0, 0, 4.99_dec, 4.99_dec, 4.99_dec},
    {"credit.1", 2000, 2000, 0, 0, 1.99_dec, 1.99_dec, 1.99_dec},
    {"starterpack.2", 0, 0, 0, 0, 4.99_dec, 4.99_dec, 9.99_dec},
    {"stripskip.2", 0, 0, 0, 0, 1.99_dec, 1.99_dec, 1.99_dec},
    {"stripskip.1", 0, 0, 0, 0, 0.99_dec, 0.99_dec, 0.99_dec},
};

}  // namespace Velmora
