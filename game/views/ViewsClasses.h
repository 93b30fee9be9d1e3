/*
 * Declares the one call that adds the view classes to a list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddViewsClasses(ClassList& classes);

}  // namespace Velmora
