/*
 * Declares the call that registers the text components.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddLocalizationClasses(ClassList& classes);

}  // namespace Velmora
