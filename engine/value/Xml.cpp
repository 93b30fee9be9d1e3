/*
 * Reads an XML text into a pugixml tree and answers questions about single elements of it. Parsing
 * checks the size, the syntax and the depth, in that order. After that an element is a shared hold
 * on the tree plus a raw node pointer, which is turned back into a pugixml handle for each query.
 * An empty element has a null pointer, which pugixml answers with empty results, so lookups can be
 * chained without checks in between.
 */
#include "engine/value/Xml.h"

#include <pugixml.hpp>
#include <stdexcept>

namespace Velmora {
namespace {

pugi::xml_node Node(void* node) { return pugi::xml_node(static_cast<pugi::xml_node_struct*>(node)); }

struct DepthWalker : pugi::xml_tree_walker {
  explicit DepthWalker(int limit) : limit(limit) {}
  // False ends the walk and makes traverse() return false. The root element is at depth 0 and text
  // nodes count too: with a limit of 2, text in a child of the root is at depth 2 and refused.
  bool for_each(pugi::xml_node&) override { return depth() < limit; }
  int limit;
};

struct TextWalker : pugi::xml_tree_walker {
  bool for_each(pugi::xml_node& node) override {
    text += node.value();
    return true;
  }
  std::string text;
};

}  // namespace

XmlElement XmlElement::Parse(std::string_view text, const Limits& limits) {
  if (text.size() > limits.bytes) throw std::runtime_error("The XML text is too long");
  const auto document = std::make_shared<pugi::xml_document>();
  // pugixml works on its own copy here, so the caller's text may go away afterwards.
  const auto result = document->load_buffer(text.data(), text.size());
  if (!result) {
    const auto line =
        1 + std::count(text.begin(), text.begin() + std::min(std::size_t(result.offset), text.size()), '\n');
    throw std::runtime_error("line " + std::to_string(line) + ": " + result.description());
  }
  DepthWalker walker(limits.depth);
  if (!document->traverse(walker)) throw std::runtime_error("The XML elements are nested too deep");
  return {document, document->document_element().internal_object()};
}

std::string XmlElement::Name() const { return Node(node).name(); }
std::size_t XmlElement::Place() const { return std::size_t(Node(node).offset_debug()); }

std::string XmlElement::Text() const {
  TextWalker walker;
  Node(node).traverse(walker);
  return walker.text;
}

std::string XmlElement::FirstText() const {
  const pugi::xml_node first = Node(node).first_child();
  // An element as first child gives the text of its whole subtree, another node its own value;
  // without children the result is empty.
  return first.type() == pugi::node_element ? XmlElement(document, first.internal_object()).Text()
                                            : first.value();
}

std::optional<std::string> XmlElement::Attribute(std::string_view name) const {
  const pugi::xml_attribute found = Node(node).attribute(std::string(name).c_str());
  return found ? std::optional<std::string>(found.value()) : std::nullopt;
}

std::string XmlElement::Namespace(std::string_view prefix) const {
  const std::string key = prefix.empty() ? "xmlns" : "xmlns:" + std::string(prefix);
  // The nearest declaration wins, so the search climbs from the element to its ancestors. An empty
  // declaration further in ends it as well and hides the outer one.
  for (pugi::xml_node at = Node(node); at; at = at.parent())
    if (const pugi::xml_attribute found = at.attribute(key.c_str())) return found.value();
  return "";
}

std::optional<std::string> XmlElement::AttributeIn(std::string_view space, std::string_view name) const {
  for (const auto& [key, value] : Attributes()) {
    const std::size_t colon = key.find(':');
    // Names without a colon are passed over, since a default namespace doesn't apply to
    // attributes. Prefixes are compared by what they stand for at this element, not by their
    // spelling.
    if (colon != key.npos && key.substr(colon + 1) == name && Namespace(key.substr(0, colon)) == space)
      return value;
  }
  return std::nullopt;
}

std::vector<std::pair<std::string, std::string>> XmlElement::Attributes() const {
  std::vector<std::pair<std::string, std::string>> all;
  for (const pugi::xml_attribute& attribute : Node(node).attributes())
    all.emplace_back(attribute.name(), attribute.value());
  return all;
}

XmlElement XmlElement::Child(std::string_view name) const {
  return {document, Node(node).child(std::string(name).c_str()).internal_object()};
}

std::vector<XmlElement> XmlElement::Children(std::string_view name) const {
  std::vector<XmlElement> all;
  for (const pugi::xml_node& child : Node(node).children())
    if (child.type() == pugi::node_element && (name.empty() || name == child.name()))
      all.push_back({document, child.internal_object()});
  return all;
}

std::vector<XmlElement> XmlElement::Descendants(std::string_view name) const {
  std::vector<XmlElement> all;
  for (const XmlElement& child : Children()) {
    // Adding the child before what lies below it keeps the order of the text. The recursion goes
    // no deeper than the limit that Parse checked.
    if (name == Node(child.node).name()) all.push_back(child);
    const auto below = child.Descendants(name);
    all.insert(all.end(), below.begin(), below.end());
  }
  return all;
}

}  // namespace Velmora
