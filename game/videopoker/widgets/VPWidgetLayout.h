#pragma once
#include "game/net/models/games/VideoPoker.h"
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

/// Which widgets the page has, and where.
class VPWidgetLayout : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  virtual FrameTask Initialize(Ref<VideoPokerSubView> page, Paytable paytable) = 0;

  template <class T>
  std::vector<Ref<T>> GetWidgets() const {
    std::vector<Ref<T>> found;
    for (const Ref<VPWidget>& widget : LayoutWidgets) {
      if (const Ref<T> one = widget.As<T>()) found.push_back(one);
    }
    return found;
  }

 protected:
  /// So far from an anchor of the page.
  template <class T>
  Ref<T> CreateWidget(std::string_view name, NinePointAnchor::Location anchor, Vector3 offset);

  Ref<VideoPokerSubView> SubView;

 private:
  std::vector<Ref<VPWidget>> LayoutWidgets;
};

/// For 1 to 50 hands.
class MultiHandVPLayout : public VPWidgetLayout {
 public:
  static void Describe(ClassTable& table) { VPWidgetLayout::Describe(table); }
  FrameTask Initialize(Ref<VideoPokerSubView> page, Paytable paytable) override;
};

/// Nothing but the paytable and the buttons. No template uses it yet.
class SingleHandVPLayout : public VPWidgetLayout {
 public:
  static void Describe(ClassTable& table) { VPWidgetLayout::Describe(table); }
  FrameTask Initialize(Ref<VideoPokerSubView> page, Paytable paytable) override;
};

}  // namespace Velmora
