/*
 * Declares the one call that adds these classes to a list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddUiClasses(ClassList& classes);

}  // namespace Velmora
