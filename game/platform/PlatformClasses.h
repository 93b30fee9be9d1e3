/*
 * Declares the function that adds the platform component to a class list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddPlatformClasses(ClassList& classes);

}  // namespace Velmora
