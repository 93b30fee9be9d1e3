#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Velmora {

/// An element of an XML text. It keeps the whole text's tree alive; none stands for what isn't there.
/// Document types and entities of their own are never followed.
class XmlElement {
 public:
  struct Limits {
    std::size_t bytes = 16 << 20;
    int depth = 100;
  };

  XmlElement() = default;
  /// The document element. Throws `std::runtime_error` when the text is no XML or beyond the limits.
  static XmlElement Parse(std::string_view text, const Limits& limits);
  static XmlElement Parse(std::string_view text) { return Parse(text, Limits()); }

  explicit operator bool() const { return node != nullptr; }
  std::string Name() const;
  std::size_t Place() const;      ///< where in the parsed text its name begins
  std::string Text() const;       ///< of the element itself and all below it
  std::string FirstText() const;  ///< of its first child only
  std::optional<std::string> Attribute(std::string_view name) const;
  /// The namespace that a prefix stands for here, and an attribute in a namespace.
  std::string Namespace(std::string_view prefix) const;
  std::optional<std::string> AttributeIn(std::string_view space, std::string_view name) const;
  std::vector<std::pair<std::string, std::string>> Attributes() const;

  XmlElement Child(std::string_view name) const;  ///< the first direct one
  /// The direct children, those of one name, or all there are.
  std::vector<XmlElement> Children(std::string_view name = "") const;
  /// All below it, in the order of the text.
  std::vector<XmlElement> Descendants(std::string_view name) const;

 private:
  XmlElement(std::shared_ptr<const void> document, void* node) : document(std::move(document)), node(node) {}

  std::shared_ptr<const void> document;
  void* node = nullptr;
};

}  // namespace Velmora
