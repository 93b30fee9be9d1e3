/*
 * Declares the function that puts the framework's classes into a caller's list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddFrameworkClasses(ClassList& classes);

}  // namespace Velmora
