# What keeps builds short.

# Half of the time that a file takes to compile goes into the headers of the standard library and of
# GoogleTest. One target of a group compiles them for all; it names them here.
function(velk_precompile target owner)
  if(NOT target STREQUAL owner)
    target_precompile_headers(${target} REUSE_FROM ${owner})
    return()
  endif()
  target_precompile_headers(${target} PRIVATE ${ARGN})
  # For ccache this text stands for the compiled headers, which are large.
  file(GENERATE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum
       CONTENT "${ARGN} ${CMAKE_CXX_COMPILER_VERSION} ${GTest_VERSION}")
endfunction()

# The cache of compiled files serves every copy of the sources, wherever it lies.
find_program(CCACHE ccache)
if(CCACHE)
  set(settings "\"CCACHE_BASEDIR=${PROJECT_SOURCE_DIR}\"" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
               CCACHE_SLOPPINESS=pch_defines,time_macros)
  list(JOIN settings " " settings)
  set_property(GLOBAL PROPERTY RULE_LAUNCH_COMPILE "env ${settings} ${CCACHE}")
endif()

# The linker's own list of files breaks at a blank in a path, and each build would link all anew.
set(CMAKE_LINK_DEPENDS_USE_LINKER OFF)
