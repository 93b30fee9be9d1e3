/*
 * Shows the current page with two texts: a row of dots and a single dot that is moved over it.
 * `Build` has to come first, since it settles how many pages share a dot, which `ChangePage` needs
 * to place the bright one.
 */
#include "game/ui/scrolling/CardSliderPageIndicator.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

constexpr std::string_view DOT = BlackJackConfig::PAGE_DOT_INDICATOR_CHARACTER;
constexpr float SPACING = BlackJackConfig::PAGE_DOT_INDICATOR_SPACING;

// Rounds up; `part` must be above zero, which `Build` ensures.
int DivideUp(int whole, int part) { return (whole + part - 1) / part; }

}  // namespace

void CardSliderPageIndicator::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CardSliderPageIndicator::activeDot, &CardSliderPageIndicator::inactiveDots>();
}

void CardSliderPageIndicator::Build(int pages, int startPage, int maxPages) {
  numPages = std::max(1, pages);
  currentPage = startPage;
  // With 25 pages and room for 10 dots, 3 pages share a dot and 9 dots are shown.
  pagesPerIndicator = DivideUp(numPages, std::max(1, maxPages));
  numberOfIndicators = DivideUp(numPages, pagesPerIndicator);

  activeDot->text = numberOfIndicators > 1 ? DOT : "";
  inactiveDots->text.clear();
  for (int i = 0; i < numberOfIndicators; ++i) inactiveDots->text += activeDot->text;
  // Whatever the face, the dots of the row stand as far apart as the bright one moves.
  const std::string one(DOT);
  const float step = inactiveDots->SizeOf(one + one).x - inactiveDots->SizeOf(one).x;
  // The measured step includes the present letter spacing, so a second `Build` adds nothing more.
  inactiveDots->letterSpacing += (SPACING - step) / inactiveDots->size;
  ChangePage(0);
}

void CardSliderPageIndicator::ChangePage(int pageDelta) {
  currentPage = std::clamp(currentPage + pageDelta, 1, numPages);
  // Page 7 at 3 pages a dot is dot 3; among 9 dots the middle is 5, so it stands 2 steps to the
  // left.
  const float fromMiddle =
      float(DivideUp(currentPage, pagesPerIndicator)) - float(numberOfIndicators + 1) / 2;
  activeDot->Object()->SetLocalX(inactiveDots->Object()->LocalPosition().x + fromMiddle * SPACING);
}

}  // namespace Velmora
