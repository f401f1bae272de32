# Read by CTest. Asks `program` for its runs (see Main.cpp) and adds a test for each. `emulator` is the command that runs it, or empty.
get_filename_component(name ${program} NAME)
if(NOT EXISTS ${program} AND NOT "$ENV{TARNWICK_TESTS}" STREQUAL "")
    # Only some tests are wanted, and all of them may be in other programs. If they are not, CTest finds none and fails.
    message("${name} is not built, so its tests are left out")
    return()
endif()
execute_process(COMMAND ${emulator} ${program} --list-runs "$ENV{TARNWICK_TESTS}" OUTPUT_VARIABLE runs RESULT_VARIABLE result)
if(NOT result EQUAL 0)
    # The program is missing or fails before its first test. Running it as a test reports the reason.
    add_test(${name} ${emulator} ${program} --list-runs "")
    return()
endif()
string(REGEX MATCHALL "[^\n]+" runs "${runs}")
foreach(run ${runs})
    string(REPLACE " " ";" run ${run})
    list(GET run 0 name)
    list(GET run 1 tests)
    add_test(${name} ${emulator} ${program} --gtest_filter=${tests})
    set_tests_properties(${name} PROPERTIES WORKING_DIRECTORY ${root})
    if(name STREQUAL backend/ServerTest) # it measures how long the server lets players wait, so it runs when all others are done
        set_tests_properties(${name} PROPERTIES RUN_SERIAL ON)
    endif()
endforeach()
