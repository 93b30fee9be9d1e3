/*
 * Checks the conversions of bytes and texts that come from or go to the outside: Base64, URL
 * escaping, compression, splitting and resolving of addresses, and XML. Each test stands by itself
 * and shares no state. Refusal takes different forms that callers must tell apart: Base64, Inflate
 * and UrlParts::Parse give no value, ResolveUrl gives an empty string, and XmlElement::Parse
 * throws.
 */
#include <gtest/gtest.h>

#include "engine/value/Encoding.h"
#include "engine/value/Url.h"
#include "engine/value/Xml.h"

namespace Velmora {
namespace {

TEST(Base64Test, GoesBothWays) {
  // The fifth case brings out + and /, the two signs in which the URL alphabet differs. The last
  // one needs its length spelled out, because a plain literal would end at the first zero byte.
  const std::pair<std::string, const char*> cases[] = {
      {"", ""},
      {"f", "Zg=="},
      {"fo", "Zm8="},
      {"foo", "Zm9v"},
      {"\xFB\xFF\xFE!", "+//+IQ=="},
      {std::string("\0\0", 2), "AAA="},
  };
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
    // One reader takes both alphabets, with or without the padding.
    EXPECT_EQ(FromBase64(ToBase64Url(bytes)), bytes);
  }
  EXPECT_EQ(ToBase64Url("\xFB\xFF\xFE!"), "-__-IQ");
  EXPECT_EQ(FromBase64("\n  Zm\t9v  \n"), "foo");
  // A single sign left over carries six bits, too few for a byte, so "Z" and "Zm9vZ" are refused.
  // So are foreign signs and anything after the padding.
  for (const char* wrong : {"Z", "Zm9v!", "Zg==Zg==", "Zm9vZ"})
    EXPECT_EQ(FromBase64(wrong), std::nullopt) << wrong;
}

TEST(EncodingTest, TextsCantLeaveTheirPlaceInAnAddress) {
  EXPECT_EQ(EscapeUrl("a b/c?d=é&..~"), "a%20b%2Fc%3Fd%3D%C3%A9%26..~");
  // Dots need no escaping within a longer text, but a part that is just ".." would climb a step in
  // a path.
  EXPECT_EQ(EscapeUrl(".."), "%2E%2E");
}

TEST(EncodingTest, UnpacksOnlyWholeStreamsWithinTheLimit) {
  const std::string text(1'000'000, 'x'), packed = Deflate(text);
  EXPECT_LT(packed.size(), 2000u);
  EXPECT_EQ(Inflate(packed, text.size()), text);
  // The limit is inclusive: the exact size passes and one byte less is refused.
  EXPECT_EQ(Inflate(packed, text.size() - 1), std::nullopt);
  EXPECT_EQ(Inflate(packed.substr(0, packed.size() - 1), 1 << 20), std::nullopt);
  std::string damaged = packed;
  // The length is right here and a single bit is wrong, so the stream's end has to be checked as
  // well as reached.
  damaged.back() ^= 1;
  EXPECT_EQ(Inflate(damaged, 1 << 20), std::nullopt);
  EXPECT_EQ(Inflate("no stream", 100), std::nullopt);
  EXPECT_EQ(Inflate(Deflate(""), 0), "");
}

TEST(UrlTest, AddressesAreTakenApart) {
  const auto url = UrlParts::Parse("HTTPS://Example.com/a/b.json?x=1&y#top");
  ASSERT_TRUE(url);
  // Scheme and host are put in small letters, while path and query stay as they are. The port
  // wasn't written and comes from the scheme.
  EXPECT_EQ(url->scheme + "|" + url->host + "|" + url->path + "|" + url->query + "|" + url->fragment,
            "https|example.com|/a/b.json|x=1&y|top");
  EXPECT_EQ(url->port, 443);
  // An origin is scheme, host and port, and a port left out equals the scheme's usual one written
  // out.
  EXPECT_TRUE(url->HasOriginOf(*UrlParts::Parse("https://example.com:443/other")));
  EXPECT_FALSE(url->HasOriginOf(*UrlParts::Parse("http://example.com/a")));
  EXPECT_EQ(UrlParts::Parse("velmora://coupons/ABC")->path, "/ABC");
  for (const char* wrong : {"", "/a/b", "example", "http://"}) EXPECT_FALSE(UrlParts::Parse(wrong)) << wrong;
}

TEST(UrlTest, ReferencesAreResolved) {
  // A relative reference replaces the last part, "index", and the base's own query and fragment
  // are dropped. A reference that is just a query keeps the whole path.
  const char* const base = "https://example.com/api/v1/index?x#y";
  const std::pair<const char*, const char*> cases[] = {
      {"games/deal", "https://example.com/api/v1/games/deal"},
      {"/games", "https://example.com/games"},
      {"../v2/", "https://example.com/api/v2/"},
      {"?page=2", "https://example.com/api/v1/index?page=2"},
      {"//other.com/x", "https://other.com/x"},
      {"http://other.com/", "http://other.com/"},
  };
  for (const auto& [reference, url] : cases) EXPECT_EQ(ResolveUrl(base, reference), url) << reference;
  EXPECT_EQ(ResolveUrl("nothing", "a"), "");
}

TEST(XmlTest, ElementsAreReadInOrder) {
  const XmlElement map = XmlElement::Parse(R"(<?xml version="1.0"?><!DOCTYPE map [<!ENTITY e "no">]>
    <map width="3" a:name="x" xmlns:a="urn:a"><layer name="one"><data> AA &amp; <![CDATA[<]]></data></layer>
    <!-- nothing --><group><layer name="two"/></group><layer name="&e;"/></map>)");
  EXPECT_EQ(map.Name(), "map");
  EXPECT_EQ(map.Attribute("width"), "3");
  EXPECT_EQ(map.Attribute("height"), std::nullopt);
  EXPECT_EQ(map.AttributeIn("urn:a", "name"), "x");
  // Text joins the CDATA part to what stands before it, while FirstText stops there.
  EXPECT_EQ(map.Child("layer").Child("data").Text(), " AA & <");
  EXPECT_EQ(map.Child("layer").Child("data").FirstText(), " AA & ");
  // A child that isn't there gives an empty element that can be asked further, so a chain needs no
  // check at each step.
  EXPECT_FALSE(map.Child("none").Child("layer"));
  EXPECT_EQ(map.Children("layer").size(), 2u);
  // Children looks one level down and finds two layers. Descendants also finds the one inside the
  // group, in the order of the text. The entity declared in the DOCTYPE isn't replaced.
  EXPECT_EQ(map.Descendants("layer")[1].Attribute("name"), "two");
  EXPECT_EQ(map.Descendants("layer")[2].Attribute("name"), "&e;");
}

TEST(XmlTest, BadTextsAreRefused) {
  EXPECT_THROW(XmlElement::Parse("<a>\n<b></a>"), std::runtime_error);
  EXPECT_THROW(XmlElement::Parse(""), std::runtime_error);
  // The text is well formed, so its depth is the reason for refusal. Reading it level by level
  // could use up the stack.
  std::string deep;
  for (int i = 0; i < 100'000; ++i) deep += "<a>";
  for (int i = 0; i < 100'000; ++i) deep += "</a>";
  EXPECT_THROW(XmlElement::Parse(deep), std::runtime_error);
}

}  // namespace
}  // namespace Velmora
