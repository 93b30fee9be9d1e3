# What makes building fast, also in a second checkout: ccache shares all that was compiled once.

# Sources are found by folder; a new file needs no line anywhere.
function(velmora_sources variable)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${ARGN})
  set(${variable} ${found} PARENT_SCOPE)
endfunction()

# Writes <function>.cpp, whose function calls one function of each source that matches `pattern`, named as the file
# with `prefix` in front. So a new part of the program touches no shared list.
function(velmora_call_all function namespace argument_class pattern prefix)
  set(sources ${ARGN})
  list(FILTER sources INCLUDE REGEX ${pattern})
  foreach(source ${sources})
    cmake_path(GET source STEM name)
    string(APPEND declarations "void ${prefix}${name}(${argument_class}&);\n")
    string(APPEND calls "  ${prefix}${name}(argument);\n")
  endforeach()
  set(body "void ${function}(${argument_class}& argument) {\n${calls}}\n")
  file(CONFIGURE OUTPUT ${function}.cpp CONTENT
    "namespace ${namespace} {\nclass ${argument_class};\n${declarations}${body}}\n")
endfunction()

# Nothing that names this checkout's folder may stand in a compiler's command line or in what ccache hashes.
add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)

# Precompiles what nearly every source includes, and the further headers given; system headers only. ccache
# tells precompiled headers apart by the file ".sum" beside them, which is the same in every checkout.
function(velmora_precompile target)
  set(headers <algorithm> <any> <array> <cmath> <coroutine> <cstdint> <cstring> <deque> <functional> <map> <memory>
    <optional> <set> <source_location> <span> <string> <string_view> <unordered_map> <utility> <variant> <vector>
    <fmt/format.h> ${ARGN})
  target_precompile_headers(${target} PRIVATE ${headers})
  string(SHA256 sum "${headers}")
  file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT "${sum}\n")
endfunction()

# For what seldom changes and does the heavy work: optimised in the debug build, too.
function(velmora_always_fast target)
  if(NOT VELMORA_SANITIZE)
    target_compile_options(${target} PRIVATE -O2)
  endif()
endfunction()
