/*
 * Declares the function that adds the asset classes to a ClassList.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddAssetsClasses(ClassList& classes);

}  // namespace Velmora
