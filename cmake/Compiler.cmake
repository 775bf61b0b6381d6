# Language, warnings, sanitizers, ccache and the libraries of the engine.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# Seeded random draws must be the same on every device: no fused multiply-add, no fast-math.
add_compile_options(-Wall -Wextra -Werror -ffp-contract=off)
# The error for a misspelt name in AUTHORED has three lines instead of a hundred.
add_compile_options($<$<CXX_COMPILER_ID:GNU>:-ftrack-macro-expansion=0>)
# Stack traces of exceptions contain the names of functions.
add_link_options(-rdynamic)
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold -Wl,--no-fork)  # otherwise a program may be started before the linker has closed it
endif()

# QUILLVANE_TOGETHER includes sources, which the compiler then takes for headers. The option is always set, so that
# ccache can reuse objects after a switch.
add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)

if(QUILLVANE_CHECKED)
  # The checks for null pointers take a fifth of the build, and a null pointer stops the program anyway.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment -fno-sanitize-recover=undefined
                      -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(QUILLVANE_CHECKED)
endif()

if(QUILLVANE_FUZZ)
  # Boost does not detect the coroutines of this clang.
  add_compile_definitions(BOOST_ASIO_HAS_CO_AWAIT BOOST_ASIO_HAS_STD_COROUTINE)
  add_compile_options(-fsanitize=fuzzer-no-link -fno-sanitize=function -Wno-error)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # A second checkout reuses the objects of the first.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1
      CCACHE_IGNOREOPTIONS=-ftrack-macro-expansion=0 ${CCACHE})
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(Boost 1.74 REQUIRED)
find_package(GTest REQUIRED)
pkg_check_modules(DEPS REQUIRED IMPORTED_TARGET
  sdl2 epoxy freetype2 harfbuzz fribidi libpng libjpeg zlib openal vorbisfile libcurl pugixml libpcre2-8 openssl icu-uc icu-i18n)

add_library(thirdparty INTERFACE)
target_link_libraries(thirdparty INTERFACE PkgConfig::DEPS Threads::Threads Boost::headers physfs ${CMAKE_DL_LIBS})

add_library(glm INTERFACE)
target_link_libraries(glm INTERFACE glm::glm)
target_compile_definitions(glm INTERFACE GLM_FORCE_LEFT_HANDED GLM_FORCE_CTOR_INIT GLM_ENABLE_EXPERIMENTAL)
