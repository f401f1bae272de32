# Settings and functions for building every folder; docs/building.md gives the reasons.
include(${CMAKE_CURRENT_LIST_DIR}/Batches.cmake)

find_program(CCACHE ccache)
if(CCACHE)
    set(shared CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1)
    if(CMAKE_SOURCE_DIR MATCHES " ")
        set(shared "") # with a space in the path, ccache would confuse the headers of different checkouts
    endif()
    # In depend mode, ccache gets a file's headers from the compiler and does not need to run the preprocessor first.
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${shared} CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -ffp-contract=off -fno-math-errno)
add_compile_options($<$<NOT:$<CONFIG:Debug>>:-g1>) # lines are enough for reports of errors; only debuggers need variables
# Checkouts share ccache's results. Failed tests and debuggers name files from the root, so they never name those of another checkout.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
# In a batch, the compiler treats every source as a header, and would warn about classes that use its unnamed namespace.
add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    if(CMAKE_CXX_COMPILER_VERSION MATCHES "^1[24]\\.") # Debian 12 and 13. New warnings of other versions keep nobody from playing.
        add_compile_options(-Werror)
    endif()
    # Depending on what it inlines, this compiler reports overruns in correct uses of std::string and std::vector. The sanitisers find real ones.
    add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread -Wno-free-nonheap-object)
endif()
string(REPLACE "-O3" "-O2" CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELEASE}")
string(REPLACE "-DNDEBUG" "" CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELEASE}")
if(TARNWICK_SANITISE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer -O1)
    add_link_options(-fsanitize=address,undefined)
endif()
if(TARNWICK_FUZZ) # see scripts/fuzz
    add_compile_options(-w -O1 -fsanitize=fuzzer-no-link,address,undefined -fno-sanitize-recover=undefined)
    add_link_options(-fsanitize=address,undefined)
endif()
find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
    add_link_options(-fuse-ld=mold)
endif()

# tarnwick_precompile(precompiled cmake/Precompiled.h [OPTION …]) creates a precompiled header that targets with the same options share.
function(tarnwick_precompile target header)
    if(NOT TARNWICK_PRECOMPILE)
        return()
    endif()
    add_library(${target} STATIC EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/cmake/Precompiled.cpp)
    # The header is included without its folder, and ccache identifies it by the hash of its text. So all checkouts on a machine can share
    # the results.
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${header})
    file(SHA256 ${CMAKE_SOURCE_DIR}/${header} sum)
    file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum CONTENT ${sum})
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
    target_precompile_headers(${target} PRIVATE "\"${header}\"")
    target_compile_options(${target} PRIVATE ${ARGN} $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endfunction()
tarnwick_precompile(precompiled cmake/Precompiled.h)

# tarnwick_common(target [PRECOMPILED other])
function(tarnwick_common target)
    cmake_parse_arguments(ARG "" "PRECOMPILED" "" ${ARGN})
    if(NOT ARG_PRECOMPILED)
        set(ARG_PRECOMPILED precompiled)
    endif()
    target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR})
    if(TARNWICK_PRECOMPILE)
        target_precompile_headers(${target} REUSE_FROM ${ARG_PRECOMPILED})
        target_compile_options(${target} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
    endif()
endfunction()

# tarnwick_library(engine_physics NEEDS engine_world LIBRARIES ${BULLET_LIBRARIES} INCLUDES ${BULLET_INCLUDE_DIRS})
# NEEDS lists our own libraries. Code that includes the headers of this library does not see LIBRARIES and INCLUDES. FOLDERS, WITHOUT and
# APART are passed to tarnwick_sources.
function(tarnwick_library target)
    cmake_parse_arguments(ARG "" "" "FOLDERS;WITHOUT;APART;NEEDS;LIBRARIES;INCLUDES" ${ARGN})
    tarnwick_sources(sources FOLDERS ${ARG_FOLDERS} WITHOUT ${ARG_WITHOUT} APART ${ARG_APART})
    add_library(${target} STATIC ${sources})
    tarnwick_common(${target})
    target_link_libraries(${target} PUBLIC ${ARG_NEEDS} PRIVATE ${ARG_LIBRARIES})
    target_include_directories(${target} SYSTEM PRIVATE ${ARG_INCLUDES})
endfunction()

# tarnwick_program(bake_looks NEEDS engine_render) builds a program from the files of the current folder.
function(tarnwick_program target)
    cmake_parse_arguments(ARG "" "" "FOLDERS;WITHOUT;NEEDS;LIBRARIES;INCLUDES" ${ARGN})
    tarnwick_sources(sources FOLDERS ${ARG_FOLDERS} WITHOUT ${ARG_WITHOUT})
    add_executable(${target} ${sources})
    tarnwick_common(${target})
    target_link_libraries(${target} PRIVATE ${ARG_NEEDS} ${ARG_LIBRARIES})
    target_include_directories(${target} SYSTEM PRIVATE ${ARG_INCLUDES})
endfunction()
