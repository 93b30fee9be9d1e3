#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;

/// The row of dots below something that is paged, with a bright one for the current page. A single page has
/// none.
class CardSliderPageIndicator : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> activeDot, inactiveDots;

  /// Beyond `maxPages`, several pages share a dot.
  void Build(int numPages, int startPage, int maxPages = 100);
  void ChangePage(int pageDelta);
  /// From 1.
  int CurrentPage() const { return currentPage; }
  bool AtMinPage() const { return currentPage == 1; }
  bool AtMaxPage() const { return currentPage == numPages; }

 private:
  int numPages = 1, currentPage = 1, pagesPerIndicator = 1, numberOfIndicators = 1;
};

}  // namespace Velmora
