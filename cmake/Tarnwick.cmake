# How every folder of the house is built: warnings are errors, one static library a folder, one shared precompiled header.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -ffp-contract=off -fno-math-errno -g1)
string(REPLACE "-O3" "-O2" CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELEASE}")
string(REPLACE "-DNDEBUG" "" CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELEASE}")
if(TARNWICK_SANITISE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer -O1)
    add_link_options(-fsanitize=address,undefined)
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

if(TARNWICK_PRECOMPILE)
    add_library(precompiled STATIC ${CMAKE_SOURCE_DIR}/cmake/Precompiled.cpp)
    target_precompile_headers(precompiled PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
    target_compile_options(precompiled PRIVATE $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endif()

function(tarnwick_common target)
    target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR})
    if(TARNWICK_PRECOMPILE)
        target_precompile_headers(${target} REUSE_FROM precompiled)
        target_compile_options(${target} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
    endif()
endfunction()

# tarnwick_library(engine_physics NEEDS engine_world LIBRARIES ${BULLET_LIBRARIES} INCLUDES ${BULLET_INCLUDE_DIRS})
# takes every .cpp file of its folder. NEEDS are our own libraries; LIBRARIES and INCLUDES stay hidden from the headers' readers.
function(tarnwick_library target)
    cmake_parse_arguments(ARG "" "" "NEEDS;LIBRARIES;INCLUDES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
    add_library(${target} STATIC ${sources})
    tarnwick_common(${target})
    target_link_libraries(${target} PUBLIC ${ARG_NEEDS} PRIVATE ${ARG_LIBRARIES})
    target_include_directories(${target} SYSTEM PRIVATE ${ARG_INCLUDES})
endfunction()

# tarnwick_program(bake_voxels NEEDS voxel) makes a program of the folder's files.
function(tarnwick_program target)
    cmake_parse_arguments(ARG "" "" "NEEDS;LIBRARIES;INCLUDES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
    add_executable(${target} ${sources})
    tarnwick_common(${target})
    target_link_libraries(${target} PRIVATE ${ARG_NEEDS} ${ARG_LIBRARIES})
    target_include_directories(${target} SYSTEM PRIVATE ${ARG_INCLUDES})
endfunction()
